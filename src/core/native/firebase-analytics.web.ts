import type { FirebaseAnalyticsPlugin } from './firebase-analytics.adapter';

const SCRIPT = 'https://www.googletagmanager.com/gtag/js';
/** Not "dataLayer", because the page's tag manager reads that list. */
const LAYER = 'firebaseLayer';

const page = window as unknown as Record<string, unknown>;

/** Must push an `arguments` object, by which the script recognises a call. */
const call: (...parts: unknown[]) => void = function () {
  // eslint-disable-next-line prefer-rest-params
  ((page[LAYER] ??= []) as IArguments[]).push(arguments);
};

/** Loads Google's script, which logs the events in a browser. */
export class FirebaseAnalyticsWeb implements FirebaseAnalyticsPlugin {
  private id?: string;

  async initialize({ measurementId }: Record<string, string>): Promise<void> {
    if (!measurementId) throw new Error('There is no measurement id.');
    this.id = measurementId;
    const script = document.createElement('script');
    script.src = `${SCRIPT}?id=${encodeURIComponent(measurementId)}&l=${LAYER}`;
    document.head.append(script);
    call('js', new Date());
    // The app reports its pages itself.
    call('config', measurementId, { send_page_view: false });
  }

  async setEnabled({ enabled }: { enabled: boolean }): Promise<void> {
    page[`ga-disable-${this.requireId()}`] = !enabled;
  }

  async setUserId({ userId }: { userId: string | null }): Promise<void> {
    call('config', this.requireId(), { update: true, user_id: userId });
  }

  async logEvent({ name, params }: { name: string; params: Record<string, unknown> }): Promise<void> {
    call('event', name, { ...params, send_to: this.requireId() });
  }

  private requireId(): string {
    if (!this.id) throw new Error('Firebase Analytics has not been initialised.');
    return this.id;
  }
}
