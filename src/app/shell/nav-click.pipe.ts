import { Pipe, PipeTransform } from '@angular/core';
import { GenericTrackingEvent } from '../../core/state/event.models';

/**
 * Creates the event for a tap on a link in header, menu or footer: `<a [ga4Event]="'Order' | navClick: 'navbar' :
 * '/order'">`.
 */
@Pipe({ name: 'navClick' })
export class NavClickPipe implements PipeTransform {
  transform(text: string, area: 'footer' | 'nav-flyout' | 'navbar', url: string): Partial<GenericTrackingEvent> {
    return { event_name: 'nav_click', params: { nav_type: area, link_text: text, link_url: url } };
  }
}
