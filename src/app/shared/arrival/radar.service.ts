import { Injectable, inject } from '@angular/core';
import { Observable, Subject, catchError, defer, EMPTY, merge, startWith, switchMap } from 'rxjs';
import { Basket } from '../../../core/models/basket.model';
import { Order } from '../../../core/models/order.model';
import { User } from '../../../core/models/user.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { LocationPermission } from '../../../core/native/location-permission.adapter';
import { Radar, RadarEvent, RadarReport, RadarTrip, RadarUser } from '../../../core/native/radar.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { storeText } from '../../../core/util/browser-storage';
import { Logger } from '../../../core/util/logger.service';
import { NOTICE, TRACKING, arrivalTrip, hasLeft } from './arrival-trip';
import { showOnPage } from './road-log';

/** Keys in `localStorage` for the order numbers of trips, which continue while the app is closed. */
const ON = 'tripOn';
const OVER = 'tripOver';

/**
 * Informs the restaurant when a guest of the phone app comes near. A trip starts after the order, and ends when the
 * guest leaves the restaurant, or the order is cancelled. Without the plug-in, there are no trips. Their failures are
 * only logged.
 */
@Injectable({ providedIn: 'root' })
export class RadarService {
  tripInProgress = !!localStorage.getItem(ON);
  /** Order numbers of the last started and the last ended trip. "1", "0" and an empty text belong to no order. */
  currentTripID = localStorage.getItem(ON) || '1';
  prevTripID = localStorage.getItem(OVER) || '0';
  orderResponse?: Order;
  rEvent: RadarEvent[] = [];
  rUser?: RadarUser;
  /** Whether to show a log on the page. Set manually for tests on the road. */
  showsLog = false;

  private readonly radar = inject(Radar);
  private readonly nativeShell = inject(NativeShellService);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly permission = inject(LocationPermission);
  private readonly answered = new Subject<void>();
  private readonly logger = new Logger('RadarService');
  private isListening = false;

  /** Required at each start of the app, because an earlier trip may still be running. */
  async initRadarService(user?: User | null): Promise<void> {
    this.listen();
    if (user?.emailaddress) await this.setExternalId(user.emailaddress);
  }

  async setExternalId(id: string, mParticleId?: string): Promise<void> {
    if (!this.radar.isAvailable) return;
    const metadata = { brazeExternalId: id, ...(mParticleId && { mParticleId }) };
    await this.attempt('The member could not be named', this.radar.nameUser(metadata, mParticleId));
  }

  /** Whether the guest comes for the food as soon as it is ready. */
  validBasketState(basket: Basket): boolean {
    return !basket.isDelivery() && basket.inASAPMode();
  }

  /** `false` after a trip has ended, until the next trip or a restart of the app. */
  verifyNewOrder(): boolean {
    return this.prevTripID !== this.currentTripID;
  }

  getTripInProgress(): boolean {
    return this.tripInProgress;
  }

  async startTrip(order: Order): Promise<void> {
    const destination = localStorage.getItem('extref');
    if (!this.radar.isAvailable || !destination || order.oloid === this.prevTripID) return;
    this.listen();
    this.orderResponse = order;
    this.currentTripID = order.oloid;
    this.setInProgress(true);
    const started = this.radar.startTrip(arrivalTrip(order, destination), TRACKING, NOTICE);
    const answer = await this.attempt('The trip could not be started', started);
    if (answer) Object.entries(answer).forEach(([key, value]) => this.logEvent(key, value));
    else if (this.currentTripID === order.oloid) this.clearVars();
  }

  async completeTrip(): Promise<void> {
    await this.endTrip(() => this.radar.completeTrip());
  }

  /** Whether the running trip belongs to this order. */
  isOnWayTo({ oloid }: Order): boolean {
    return this.tripInProgress && this.currentTripID === oloid;
  }

  async cancelTrip(): Promise<void> {
    this.rEvent = [];
    await this.endTrip(() => this.radar.cancelTrip());
  }

  clearVars(): void {
    this.setInProgress(false);
    this.currentTripID = '';
  }

  locationPermissionEnabled(): Promise<boolean> {
    return this.nativeShell.mayLocate();
  }

  /** Emits whether the app may locate the phone: now, after a request or a change, and when the app pauses or resumes. */
  getLocationTrackingStatus(): Observable<boolean> {
    const ask = defer(() => this.locationPermissionEnabled()).pipe(catchError(() => EMPTY));
    return merge(this.answered, this.lifecycle.pause, this.lifecycle.resume, this.permission.changes).pipe(
      startWith(undefined),
      switchMap(() => ask),
    );
  }

  async requestLocationPermissions(askSettings = false): Promise<boolean> {
    const isGranted = await this.nativeShell.requestLocationPermission({ askSettings });
    this.answered.next();
    return isGranted;
  }

  /** Opens the app's page in the phone's settings. */
  async requestLocationPermissionsSettings(): Promise<void> {
    await this.nativeShell.openAppSettings(true);
  }

  logEvent(label: string, value?: unknown): void {
    if (this.showsLog) showOnPage(value === undefined ? label : `${label} = ${JSON.stringify(value)}`);
  }

  private setInProgress(isOn: boolean): void {
    this.tripInProgress = isOn;
    storeText(localStorage, ON, isOn ? this.currentTripID : '');
  }

  private listen(): void {
    if (this.isListening || !this.radar.isAvailable) return;
    this.isListening = true;
    this.radar.reports.subscribe((report) => this.follow(report));
    this.radar.errors.subscribe((error) => this.logEvent('Radar ERROR', error));
    this.radar.locations.subscribe(({ user }) => {
      if (!user?.trip) void this.stopTracking();
    });
  }

  private follow(report: RadarReport): void {
    this.rEvent = report.events;
    this.rUser = report.user;
    report.events.forEach(({ type }) => this.logEvent('Radar EVENT', type));
    if (hasLeft(report)) void this.completeTrip();
  }

  /** Ends the trip and stops locating the phone, even if the request fails. */
  private async endTrip(end: () => Promise<{ trip?: RadarTrip }>): Promise<void> {
    if (!this.radar.isAvailable) return;
    const answer = await this.attempt('The trip could not be ended', end());
    this.prevTripID = answer?.trip?.externalId ?? (this.currentTripID || this.prevTripID);
    storeText(localStorage, OVER, this.prevTripID);
    this.setInProgress(false);
    await this.stopTracking();
  }

  private async stopTracking(): Promise<void> {
    await this.attempt('The phone is still followed', this.radar.stopTracking());
  }

  private async attempt<T>(failed: string, work: Promise<T>): Promise<T | undefined> {
    try {
      return await work;
    } catch (failure) {
      this.logger.warn(failed, failure);
      this.logEvent(`ERROR: ${failed}`);
      return undefined;
    }
  }
}
