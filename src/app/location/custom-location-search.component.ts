import { Component, ElementRef, inject, input, output, signal } from '@angular/core';
import { LocationSearchBase, PlaceHit } from '../../core/locations/location-search.base';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { GlobalErrorStateService } from './global-error-state.service';

/** The finder's search box, and on wide screens the way to its map. */
@Component({
  selector: 'app-custom-location-search',
  templateUrl: './custom-location-search.component.html',
  styleUrl: './custom-location-search.component.css',
  imports: [SvgIconComponent],
  host: {
    '[class.location-search__modal]': 'isInModal()',
    '(keydown.arrowdown)': 'moveFocus(1, $event)',
    '(keydown.arrowup)': 'moveFocus(-1, $event)',
    '(keydown.escape)': 'closeHits($event)',
    '(focusout)': 'leave($event)',
  },
})
export class CustomLocationSearchComponent extends LocationSearchBase {
  readonly isInModal = input(false);
  /** Whether there is a map that the guest can show and hide. */
  readonly hasMap = input(true);
  readonly mapExpanded = input(false);

  readonly funcToggleMap = output<void>();
  readonly addressSelected = output<PlaceHit>();

  /** The hits lie over the page: they go away when the guest is done with them, and come back with the next word. */
  protected readonly isClosed = signal(false);
  protected readonly vendorName = Environment.vendorName;
  private readonly errorState = inject(GlobalErrorStateService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The same text is looked up once more only if that failed. */
  override locationSearch(): void {
    this.errorState.setDispatchOrderError(null);
    const known = this.selected()?.address ?? this.asked;
    if (this.searchStringValue().trim() !== known || this.outcome() === 'failed') super.locationSearch();
  }

  /** A restaurant may be near the first place that fits; the door to deliver to is for the guest to choose. */
  submit(): void {
    this.isClosed.set(false);
    this.locationSearch();
    if (this.selected()) return;
    if (this.isDelivery()) this.focus('.hits button');
    else if (this.searchStringValue()) this.searchFirstResult();
  }

  override selectItem(hit: PlaceHit, click?: UIEvent): Promise<void> {
    // The hits go away, but the reader's place on the page shall not. A finger (a click with a count) needs no ring there.
    if (this.element.contains(document.activeElement)) this.focus('.search > :last-child', !click?.detail);
    this.addressSelected.emit(hit);
    return super.selectItem(hit);
  }

  override clearSearch(): void {
    super.clearSearch();
    this.focusField();
  }

  toggleMap(): void {
    this.funcToggleMap.emit();
  }

  /** Walks from the field through the hits and back. */
  moveFocus(step: 1 | -1, event?: Event): void {
    const stops = [...this.element.querySelectorAll<HTMLElement>('input, .hits button')];
    event?.preventDefault();
    stops[stops.indexOf(document.activeElement as HTMLElement) + step]?.focus();
  }

  protected closeHits(event: Event): void {
    if (this.isClosed() || this.selected() || !this.searchResults().length) return;
    event.stopPropagation(); // a dialog around the search stays open
    this.focusField();
    this.isClosed.set(true);
  }

  /** Another window may take the focus for a while: then the element in here keeps its place. */
  protected leave({ relatedTarget }: FocusEvent): void {
    const next = (relatedTarget as Element | null) ?? document.activeElement;
    if (!this.element.contains(next)) this.isClosed.set(true);
  }

  focusField(): void {
    this.focus('input');
  }

  private focus(selector: string, focusVisible?: boolean): void {
    const options: FocusOptions & { focusVisible?: boolean } = { focusVisible };
    this.element.querySelector<HTMLElement>(selector)?.focus(options);
  }
}
