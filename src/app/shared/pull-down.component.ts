import { ChangeDetectionStrategy, CUSTOM_ELEMENTS_SCHEMA, Component, output } from '@angular/core';
import { onDemand } from '../../core/util/on-demand';

/** Brings the page up to date when a finger pulls it down. Its code comes by itself: no page waits for it. */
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
    const parts = [
      onDemand(() => import('@ionic/core/components/ion-refresher-content.js')),
      onDemand(() => import('@ionic/core/components/ion-refresher.js')),
    ];
    // Without it the page is as good as before.
    Promise.all(parts).then(
      (files) => files.forEach(({ defineCustomElement }) => defineCustomElement()),
      () => undefined,
    );
  }
}
