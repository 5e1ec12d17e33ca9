import { ignoreEarlyTaps } from './early-taps';

/** The events by which a guest uses the page. */
const USES = ['click', 'keydown'];

/**
 * A dialog that opens over a page while the guest may be using it. A tap or key refuses the dialog until the guest has
 * had time to see it. If the guest can't have meant the dialog, it also has its effect on the page.
 */
export class Suggestion {
  isRefused = false;
  private modal?: HTMLIonModalElement;
  private readonly seen = new AbortController();

  constructor() {
    const options = { capture: true, signal: this.seen.signal };
    for (const type of USES) window.addEventListener(type, () => this.refuse(), options);
  }

  /** Returns whether the guest has had time to see the dialog. */
  async open(modal: HTMLIonModalElement): Promise<boolean> {
    this.modal = modal;
    await ignoreEarlyTaps(modal, { reachPage: true });
    this.end();
    return !this.isRefused;
  }

  end(): void {
    this.seen.abort();
  }

  /** Hides the dialog at once, because Ionic closes it only after it has opened completely. */
  private refuse(): void {
    this.isRefused = true;
    this.end();
    if (!this.modal) return;
    Object.assign(this.modal, { animated: false }).style.visibility = 'hidden';
    void this.modal.dismiss();
  }
}
