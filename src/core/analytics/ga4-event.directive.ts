import { Directive, inject, input } from '@angular/core';
import { EventStateActions } from '../state/event-state-actions.service';
import { GenericTrackingEvent } from '../state/event.models';

type TapEvent = Partial<GenericTrackingEvent> | '' | null | undefined;

/** Reports a click on its element, which still works as usual: `<a [ga4Event]="{ event_name: 'login_start' }">`. */
@Directive({ selector: '[ga4Event]', host: { '(click)': 'report()' } })
export class Ga4EventDirective {
  readonly ga4Event = input<TapEvent | TapEvent[]>();
  private readonly actions = inject(EventStateActions);

  protected report(): void {
    for (const event of [this.eventData() || this.ga4Event()].flat()) {
      // The same record would be reported only once.
      if (event) this.actions.genericEvent(new GenericTrackingEvent(event));
    }
  }

  // For other brands.

  readonly eventData = input<TapEvent | TapEvent[]>();
}
