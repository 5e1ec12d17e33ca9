import { ChangeDetectionStrategy, CUSTOM_ELEMENTS_SCHEMA, Component, inject, output } from '@angular/core';
import { FirstPage } from '../../core/util/first-page.service';

/** Updates the page when the guest pulls it down. The code is loaded after the first page. */
@Component({
  selector: 'app-pull-down',
  host: { slot: 'fixed' },
  template: `
    <ion-refresher slot="fixed" (ionRefresh)="pulled.emit($any($event).target)"
      ><ion-refresher-content
    /></ion-refresher>
  `,
  styles: ':host { display: contents; }',
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PullDownComponent {
  readonly pulled = output<{ complete(): unknown }>();

  constructor() {
    // The page also works without the refresher.
    inject(FirstPage)
      .isThere.then(defineRefresher)
      .catch(() => undefined);
  }
}

async function defineRefresher(): Promise<void> {
  const parts = await Promise.all([
    import('@ionic/core/components/ion-refresher-content.js'),
    import('@ionic/core/components/ion-refresher.js'),
  ]);
  for (const { defineCustomElement } of parts) defineCustomElement();
}
