import { Directive, effect, inject, input, output, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  Observable,
  Subject,
  catchError,
  debounce,
  defer,
  filter,
  firstValueFrom,
  map,
  of,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { MapBounds } from '../api/geocoders/google.geocoder';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { GeocodeResult, PlacePrediction } from '../models/geocode.model';
import { MapCenter } from '../providers/map-provider';
import { CoreEnvironment } from '../settings/core-environment';
import { EventStateActions } from '../state/event-state-actions.service';
import { LocationSearchedEvent } from '../state/event.models';
import { Logger } from '../util/logger.service';
import { FinderService } from './finder.service';

export type PlaceHit = GeocodeResult | PlacePrediction;

/** A text from the page. A new record starts a new search, even with the same text. */
type SearchText = { text: string } | string | null | undefined;

interface Question {
  text: string;
  /** Whether to choose the first result automatically. */
  choosesFirst?: boolean;
  /** Whether the guest is still typing, so that the search waits for a pause. */
  isTyped?: boolean;
}
/** The result of a search; `null` if there is nothing to report. */
export type SearchOutcome = 'nothing' | 'failed' | null;

const textOf = (handed: SearchText) => (typeof handed === 'string' ? handed : (handed?.text ?? ''));

/** Searches places by a text, and emits the chosen one through `FinderService`. */
@Directive()
export abstract class LocationSearchBase {
  readonly currentTab = input('carryout');
  /** A text to search. Also sets the focus to the field. */
  readonly searchValue = input<SearchText>();
  /** A text whose first result is chosen automatically. */
  readonly searchFirst = input<SearchText>();
  readonly defaultValue = input<SearchText>();
  readonly regionOnly = input(false);
  readonly addressTypes = input<string[]>();
  readonly mapBounds = input<MapBounds | null>();
  /** Places near this centre come first if the guest's position is unknown. */
  readonly mapCenter = input<MapCenter | null>();

  /** For a search that chooses the first result: why its suggestions failed, or `undefined` if they were loaded. */
  readonly failure = output<unknown>();

  /** The text in the field. */
  readonly searchStringValue = signal('');
  readonly searchResults = signal<PlaceHit[]>([]);
  readonly searching = signal(false);
  /** The chosen result. While it is set, the list of results is hidden. */
  readonly selected = signal<PlaceHit | null>(null);
  readonly outcome = signal<SearchOutcome>(null);

  protected readonly finder = inject(FinderService);
  private readonly client = inject(GorvelLocationService);
  private readonly actions = inject(AppStateActions);
  private readonly events = inject(EventStateActions);
  private readonly logger = new Logger('LocationSearchBase');

  private readonly myLocation = toSignal(this.finder.position);
  private readonly questions = new Subject<Question>();
  /** The last search text. */
  protected asked = '';
  private answered?: { text: string; hits: PlaceHit[] };
  /** Groups suggestions and the following lookup for the geocoder. */
  private _sessionToken = newToken();

  constructor() {
    this.questions
      .pipe(
        debounce(({ isTyped }) => timer(isTyped ? (CoreEnvironment.locationSearchDebounce ?? 500) : 0)),
        switchMap((question) => this.hitsFor(question).pipe(map((hits) => ({ ...question, hits })))),
        takeUntilDestroyed(),
      )
      .subscribe(({ hits, choosesFirst }) => this.show(hits, choosesFirst));
    const places = this.finder.selectedGeolocationPosition.pipe(filter((place) => place !== null));
    places.pipe(takeUntilDestroyed()).subscribe((place) => this.setSearchLocation(place));
    effect(() => this.searchFor(this.defaultValue()));
    effect(() => this.searchFor(this.searchValue()) && this.focusField());
    effect(() => this.searchFor(this.searchFirst(), true));
  }

  /** Searches for the text in the field when the guest pauses. */
  locationSearch(): void {
    this.ask({ text: this.searchStringValue(), isTyped: true });
  }

  /** Chooses the first result for the text, as if the guest had tapped it. */
  searchFirstResult(): void {
    this.ask({ text: this.searchStringValue(), choosesFirst: true });
  }

  async selectItem(hit: PlaceHit): Promise<void> {
    if (this.searching()) return;
    this.selected.set(hit);
    this.searchStringValue.set(hit.address);
    this.dispatchLocationSearchEvent(hit.address);
    const place = hit instanceof PlacePrediction ? (hit.geocodeResponse ?? (await this.detailsOf(hit))) : hit;
    if (place && this.selected() === hit) this.finder.selectedGeolocationPositionSource.next(place);
  }

  clearSearch(): void {
    this.searchStringValue.set('');
    this.ask({ text: '' });
  }

  /** Doesn't report the text of a delivery search, because it is the guest's address. */
  protected dispatchLocationSearchEvent(text: string): void {
    const isDelivery = this.isDelivery();
    const event = { term: isDelivery ? 'delivery' : text, orderType: isDelivery ? 'delivery' : 'pickup' };
    this.events.locationSearched(new LocationSearchedEvent(event));
  }

  protected isDelivery(): boolean {
    return this.currentTab().includes('delivery');
  }

  /** Called when the guest should type. */
  abstract focusField(): void;

  /** Finds the restaurants around a place. */
  protected setSearchLocation(place: GeocodeResult): void {
    this.actions.setSearchLocation(place).catch(() => undefined); // the facade stores the failure
  }

  /** Searches for a text that wasn't typed in this field. Returns `false` if there is none. */
  protected searchFor(text: SearchText, choosesFirst = false): boolean {
    if (text === null || text === undefined) return false;
    untracked(() => {
      this.searchStringValue.set(textOf(text));
      this.ask({ text: textOf(text), choosesFirst });
    });
    return true;
  }

  private ask(question: Question): void {
    const { text } = question;
    this.asked = text.trim();
    this.selected.set(null);
    this.outcome.set(null);
    this.searchResults.set([]);
    this.searching.set(!!text);
    this.questions.next(question);
  }

  private show(hits: PlaceHit[], choosesFirst?: boolean): void {
    this.searching.set(false);
    if (!hits.length && this.searchStringValue()) this.outcome.update((outcome) => outcome ?? 'nothing');
    if (!choosesFirst) this.searchResults.set(hits);
    else if (hits.length) void this.selectItem(hits[0]);
  }

  private hitsFor({ text, choosesFirst }: Question): Observable<PlaceHit[]> {
    if (!text) return of([]);
    if (choosesFirst) return this.firstHitsFor(text);
    // If the text is the same as before, reuse its results.
    if (text === this.answered?.text) return of(this.answered.hits);
    const { regionOnly, addressTypes } = this;
    return defer(() => this.placesSearch(text, regionOnly(), addressTypes())).pipe(
      tap((hits) => (this.answered = { text, hits })),
      catchError((error) => this.fail(error)),
    );
  }

  /** Returns suggestions, or else the geocoder's results. */
  private firstHitsFor(text: string): Observable<PlaceHit[]> {
    const geocoded = defer(() => this.client.geocodeSearch(text, this.mapBounds()));
    return defer(() => this.placesSearch(text)).pipe(
      tap(() => this.failure.emit(undefined)),
      catchError((error) => {
        this.failure.emit(error);
        return of([]);
      }),
      switchMap((hits): Observable<PlaceHit[]> => (hits.length ? of(hits) : geocoded)),
      catchError((error) => this.fail(error)),
    );
  }

  private placesSearch(text: string, regionOnly?: boolean, types?: string[]): Promise<PlacePrediction[]> {
    const { lat, lng } = this.mapCenter() ?? {};
    const { latitude = lat, longitude = lng } = this.myLocation()?.coords ?? {};
    return this.client.placesSearch(text, this._sessionToken, latitude, longitude, regionOnly, types);
  }

  private fail(error: unknown): Observable<PlaceHit[]> {
    this.logger.error('The places could not be searched', error);
    this.outcome.set('failed');
    return of([]);
  }

  /** Reports no failure if the guest has chosen another place meanwhile. */
  private async detailsOf(hit: PlacePrediction): Promise<GeocodeResult | null> {
    const details = firstValueFrom(this.client.placesDetail(hit.place_id ?? '', this._sessionToken));
    this._sessionToken = newToken();
    this.searching.set(true);
    try {
      return await details;
    } catch (error) {
      if (this.selected() === hit) this.fail(error);
      return null;
    } finally {
      if (this.selected() === hit) this.searching.set(false);
    }
  }
}

function newToken(): string {
  return Math.random().toString(36);
}
