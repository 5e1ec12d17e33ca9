import { Injectable, inject } from '@angular/core';
import { Observable, Subject, catchError, defer, EMPTY, merge, startWith, switchMap } from 'rxjs';
import { Basket } from '../../../core/models/basket.model';
import { Order } from '../../../core/models/order.model';
import { User } from '../../../core/models/user.model';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { Radar, RadarEvent, RadarReport, RadarTrip, RadarUser } from '../../../core/native/radar.adapter';
import { NativeShellService } from '../../../core/shell/native-shell.service';
import { keepText } from '../../../core/util/browser-storage';
import { Logger } from '../../../core/util/logger.service';
import { NOTICE, TRACKING, arrivalTrip, hasLeft } from './arrival-trip';
import { showOnPage } from './road-log';

/** Order numbers that the device keeps: the phone is followed on while the app is closed. */
const ON = 'tripOn';
const OVER = 'tripOver';

/**
 * Lets the restaurant know when a guest of the phone app comes near: a trip begins with the order and ends when she leaves
 * with her food. Where the phone can't be followed all this does nothing, and what fails here fails nobody else.
 */
@Injectable({ providedIn: 'root' })
export class RadarService {
  tripInProgress = !!localStorage.getItem(ON);
  /** The order numbers of the trip begun last and of the one ended last; at first of none. */
  currentTripID = localStorage.getItem(ON) || '1';
  prevTripID = localStorage.getItem(OVER) || '0';
  orderResponse?: Order;
  rEvent: RadarEvent[] = [];
  rUser?: RadarUser;
  /** Switched on by hand, for trials on the road. */
  showsLog = false;

  private readonly radar = inject(Radar);
  private readonly nativeShell = inject(NativeShellService);
  private readonly lifecycle = inject(AppLifecycle);
  private readonly answered = new Subject<void>();
  private readonly logger = new Logger('RadarService');
  private isListening = false;

  /** With each start of the app: a trip may still be on from the last one. */
  async initRadarService(user?: User | null): Promise<void> {
    this.listen();
    if (user?.emailaddress) await this.setExternalId(user.emailaddress);
  }

  async setExternalId(id: string, mParticleId?: string): Promise<void> {
    if (!this.radar.isAvailable) return;
    const metadata = { brazeExternalId: id, ...(mParticleId && { mParticleId }) };
    await this.attempt('The member could not be named', this.radar.nameUser(metadata, mParticleId));
  }

  /** Only who fetches her food, and at once, is on her way. */
  validBasketState(basket: Basket): boolean {
    return !basket.isDelivery() && basket.inASAPMode();
  }

  /** False once the trip of the last order is over. */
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

  /** Whether she is on her way to this order, and not to another one. */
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

  /** Whether the app may know where the phone is: now, after each question, and whenever its owner comes back to it. */
  getLocationTrackingStatus(): Observable<boolean> {
    const ask = defer(() => this.locationPermissionEnabled()).pipe(catchError(() => EMPTY));
    return merge(this.answered, this.lifecycle.pause, this.lifecycle.resume).pipe(
      startWith(undefined),
      switchMap(() => ask),
    );
  }

  async requestLocationPermissions(askSettings = false): Promise<boolean> {
    const isGranted = await this.nativeShell.requestLocationPermission({ askSettings });
    this.answered.next();
    return isGranted;
  }

  /** The app's own page in the settings of the phone. */
  async requestLocationPermissionsSettings(): Promise<void> {
    await this.nativeShell.openAppSettings(true);
  }

  logEvent(label: string, value?: unknown): void {
    if (this.showsLog) showOnPage(value === undefined ? label : `${label} = ${JSON.stringify(value)}`);
  }

  private setInProgress(isOn: boolean): void {
    this.tripInProgress = isOn;
    keepText(localStorage, ON, isOn ? this.currentTripID : '');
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

  /** Whatever the answer is: nobody is followed any longer. */
  private async endTrip(end: () => Promise<{ trip?: RadarTrip }>): Promise<void> {
    if (!this.radar.isAvailable) return;
    const answer = await this.attempt('The trip could not be ended', end());
    this.prevTripID = answer?.trip?.externalId ?? (this.currentTripID || this.prevTripID);
    keepText(localStorage, OVER, this.prevTripID);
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
