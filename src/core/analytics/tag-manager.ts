import type { Router } from '@angular/router';
import { filter, startWith, take } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { hasSecrets } from '../util/reported-address';
import type { TemplateService } from '../util/template.service';

const TAG_MANAGER = 'https://www.googletagmanager.com/gtm.js';

type ScriptLoader = Pick<TemplateService, 'scripts' | 'loadScript'>;

const page = window as { dataLayer?: object[] };

/** Adds a record for the tag manager, which also reads earlier records when it starts. */
export function pushToDataLayer(record: object): void {
  (page.dataLayer ??= []).push(record);
}

/**
 * Starts the tag manager as soon as the URL has no sign-in code or token, because the script reports the URL. Until
 * then, events wait in the list.
 */
export function startTagManager(templates: ScriptLoader, router: Pick<Router, 'events'>): void {
  const pages = router.events.pipe(startWith(null));
  pages
    .pipe(
      filter(() => !hasSecrets()),
      take(1),
    )
    .subscribe(() => loadContainers(templates));
}

/** Removes the records, unless a container that still has to read them is loading. */
export function clearDataLayer({ scripts }: Pick<ScriptLoader, 'scripts'>): void {
  if (containers().some((address) => scripts[address]?.loaded === false)) return;
  page.dataLayer?.splice(0);
}

/** Returns the URL of each container's script. */
function containers(): string[] {
  const { tagManagerIds, tagManagerScriptUrl } = CoreEnvironment;
  return (tagManagerIds ?? []).map((id) => `${tagManagerScriptUrl ?? TAG_MANAGER}?id=${encodeURIComponent(id)}`);
}

/** Loads each container's script, unless it is loaded or loading. */
function loadContainers(templates: ScriptLoader): void {
  for (const address of containers()) {
    if (templates.scripts[address]) continue;
    pushToDataLayer({ 'gtm.start': Date.now(), event: 'gtm.js' });
    void templates.loadScript(address);
  }
}
