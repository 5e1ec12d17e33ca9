import { CoreEnvironment } from '../settings/core-environment';
import { TemplateService } from '../util/template.service';

const TAG_MANAGER = 'https://www.googletagmanager.com/gtm.js';

const page = window as { dataLayer?: object[] };

/** The list is read whenever the tag manager comes, so nothing has to wait for it. */
export function pushToDataLayer(record: object): void {
  (page.dataLayer ??= []).push(record);
}

/** Fetches the script of each container that is not there or on its way yet. */
export function startTagManager(templates: TemplateService): void {
  for (const id of CoreEnvironment.tagManagerIds ?? []) {
    const address = `${CoreEnvironment.tagManagerScriptUrl ?? TAG_MANAGER}?id=${encodeURIComponent(id)}`;
    if (templates.scripts[address]) continue;
    pushToDataLayer({ 'gtm.start': Date.now(), event: 'gtm.js' });
    void templates.loadScript(address);
  }
}
