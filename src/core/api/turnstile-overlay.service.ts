/*
 * Loads the challenge script, covers the page with a dialog and lets the Turnstile widget run in
 * it. `obtainClearance` resolves once the widget reports clearance and rejects otherwise. The
 * order matters: the script must define the global first, and the container must be in the
 * document before `render` looks it up by its id.
 */
import { Injectable, inject } from '@angular/core';
import { CoreEnvironment } from '../settings/core-environment';
import { TemplateService } from '../util/template.service';

interface Turnstile {
  render(
    container: string,
    options: {
      sitekey?: string;
      callback: (token: string, preClearance: boolean) => void;
      'error-callback': (error: unknown) => void;
    },
  ): void;
}

/** The widget itself failed. The challenge page on the platform's host may still work. */
export class TurnstileFailure extends Error {}

/**
 * With `render=explicit` the script doesn't look for widgets itself, but waits for the call of
 * `render`.
 */
const OWN_SCRIPT = 'https://challenges.cloudflare.com/turnstile/v0/api.js?render=explicit';
const TEXT = 'One more step before you proceed...';
const LAYER = 'position: fixed; inset: 0; z-index: 10000; background: rgb(0 0 0 / 70%);';
const TITLE = 'margin: 50vh 0 16px; text-align: center; color: white;';

/** Shows the bot protection's check on an overlay. */
@Injectable({ providedIn: 'root' })
export class TurnstileOverlay {
  private readonly scripts = inject(TemplateService);

  async obtainClearance(): Promise<void> {
    // The default applies only if the setting is undefined; an empty string or null would be
    // passed on.
    const { challengeScriptUrl = OWN_SCRIPT, cloudflareTurnstileSiteKey: sitekey } = CoreEnvironment;
    await this.scripts.loadScript(challengeScriptUrl);
    const { turnstile } = window as { turnstile?: Turnstile };
    // Thrown before the layer exists, so there is nothing to remove.
    if (!turnstile) throw new TurnstileFailure('The challenge could not be loaded');
    const layer = buildLayer();
    document.body.append(layer);
    try {
      await new Promise<void>((resolve, reject) =>
        turnstile.render('#turnstile_widget', {
          sitekey,
          // A token alone isn't enough: without clearance this rejects with a plain `Error`, so
          // callers can tell it from a `TurnstileFailure`.
          callback: (_, cleared) => (cleared ? resolve() : reject(new Error('Unable to obtain pre-clearance'))),
          'error-callback': (error) => reject(new TurnstileFailure(String(error))),
        }),
      );
    } finally {
      // Runs after success, refusal and an exception from `render` alike. Until one of them
      // happens, the overlay stays over the page.
      layer.remove();
    }
  }
}

function buildLayer(): HTMLElement {
  const layer = document.createElement('div');
  layer.style.cssText = LAYER;
  layer.setAttribute('role', 'dialog');
  layer.setAttribute('aria-modal', 'true');
  layer.setAttribute('aria-label', TEXT);
  const title = document.createElement('p');
  title.style.cssText = TITLE;
  title.textContent = TEXT;
  const widget = document.createElement('div');
  // Must match the selector that `obtainClearance` passes to `render`.
  widget.id = 'turnstile_widget';
  widget.style.cssText = 'display: flex; justify-content: center;';
  layer.append(title, widget);
  return layer;
}
