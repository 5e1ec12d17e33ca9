import type { Router } from '@angular/router';
import { filter, startWith, take } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { hasSecrets } from '../util/reported-address';
import type { TemplateService } from '../util/template.service';

const TAG_MANAGER = 'https://www.googletagmanager.com/gtm.js';

type ScriptLoader = Pick<TemplateService, 'scripts' | 'loadScript'>;

const page = window as { dataLayer?: object[] };

/** The list is read whenever the tag manager comes, so nothing has to wait for it. */
export function pushToDataLayer(record: object): void {
  (page.dataLayer ??= []).push(record);
}

/**
 * Starts the tag manager, at the latest with the next page. The script reads the address by itself, so it may not come while a
 * sign-in code or a token stands there. What is told until then waits in the list.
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

/** The address of each container's script. */
function containers(): string[] {
  const { tagManagerIds, tagManagerScriptUrl } = CoreEnvironment;
  return (tagManagerIds ?? []).map((id) => `${tagManagerScriptUrl ?? TAG_MANAGER}?id=${encodeURIComponent(id)}`);
}

/** Fetches the script of each container that is not there or on its way yet. */
function loadContainers(templates: ScriptLoader): void {
  for (const address of containers()) {
    if (templates.scripts[address]) continue;
    pushToDataLayer({ 'gtm.start': Date.now(), event: 'gtm.js' });
    void templates.loadScript(address);
  }
}
