import { DestroyRef, inject, Injectable, NgZone } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AbstractControl } from '@angular/forms';
import { Platform } from '@ionic/angular/platform';
import { BehaviorSubject, debounceTime, filter, finalize, fromEvent, interval, Observable, take } from 'rxjs';
import { texts } from '../i18n/texts';
import { CoreEnvironment } from '../settings/core-environment';
import { parseOloDate } from './date';
import { orderingFailure } from './ordering-failure';

/** A promise with methods to settle it. */
export interface Deferred<T = unknown> extends Promise<T> {
  resolve(value?: T): void;
  reject(reason?: unknown): void;
}

/** A page's content area, with the method that scrolling needs. */
interface ScrollArea {
  scrollToPoint(x: number, y: number, duration: number): Promise<void>;
}

const PASSWORD_RULES = [
  { pattern: /[A-Z]/, message: '1 uppercase letter' },
  { pattern: /\d/, message: '1 number' },
];

/** How many times to look for a missing map, every half second. */
const MAP_CHECKS = 20;

@Injectable({ providedIn: 'root' })
export class UtilService {
  static readonly WEB_APP = 'web app';
  static readonly KIOSK_APP = 'kiosk app';
  static readonly IOS_APP = 'ios app';
  static readonly ANDROID_APP = 'android app';
  static readonly parseOloDate = parseOloDate;

  /** Whether the layout is narrow, as last checked by `isMobile`. */
  readonly isMobileDevice = new BehaviorSubject(true);
  readonly deviceIsMobile: Observable<boolean> = this.isMobileDevice.asObservable();

  private readonly text = texts();
  private readonly platform = inject(Platform);
  private readonly zone = inject(NgZone);
  private readonly destroyRef = inject(DestroyRef);
  private readonly awaited = new Set<string>();
  private readonly followed = new Set<string>();

  getPlatform(): string {
    if (!CoreEnvironment.isMobileApp) return CoreEnvironment.isKiosk ? UtilService.KIOSK_APP : UtilService.WEB_APP;
    if (this.platform.is('ios')) return UtilService.IOS_APP;
    return this.platform.is('android') ? UtilService.ANDROID_APP : UtilService.WEB_APP;
  }

  /** "ios", "android", "kiosk" or "web". */
  platformName(): string {
    return this.getPlatform().replace(' app', '');
  }

  getErrorMessage(failure: unknown): string {
    return orderingFailure(failure).message;
  }

  extractErrorMessage(failure: unknown): string {
    return typeof failure === 'string' ? failure : this.getErrorMessage(failure);
  }

  /** Returns the `state` for Sign in with Apple. */
  gorvelAppleState(): string {
    return JSON.stringify({ platform: this.platformName(), redirect_uri: CoreEnvironment.siwaRedirectURI ?? null });
  }

  /** Returns a pending promise. A busy overlay can show until the caller settles it. */
  fakePromise<T = unknown>(): Deferred<T> {
    let settle!: Pick<Deferred<T>, 'resolve' | 'reject'>;
    const promise = new Promise<T>((resolve, reject) => {
      settle = { resolve: resolve as Deferred<T>['resolve'], reject };
    });
    return Object.assign(promise, settle);
  }

  /** Scrolls `content` to the element; `flush` leaves no gap above it. The container must include all that scrolls. */
  scrollElementIntoView(content: ScrollArea, elementId: string, containerId: string, flush = false): void {
    setTimeout(() => {
      const element = document.getElementById(elementId);
      const container = document.getElementById(containerId);
      if (!element || !container) return;
      const distance = element.getBoundingClientRect().top - container.getBoundingClientRect().top;
      void content.scrollToPoint(0, distance - (flush ? 0 : 5), 1000);
    }, 300);
  }

  /**
   * Whether the layout is narrow: the element with this id, the map of a wide window, is hidden or missing. Always true
   * without `canDisableMap`. `deviceIsMobile` emits later changes.
   */
  isMobile(elementId: string): boolean {
    const mobile = !CoreEnvironment.canDisableMap || this.isHidden(elementId);
    this.isMobileDevice.next(mobile);
    return mobile;
  }

  private isHidden(elementId: string): boolean {
    const element = document.getElementById(elementId);
    if (!element) {
      this.lookAgain(elementId);
      return true;
    }
    this.followWindow(elementId);
    return getComputedStyle(element).display === 'none';
  }

  private lookAgain(elementId: string): void {
    if (this.awaited.has(elementId)) return;
    this.awaited.add(elementId);
    const there = interval(500).pipe(
      take(MAP_CHECKS),
      filter(() => !!document.getElementById(elementId)),
      take(1),
    );
    this.publishOn(there.pipe(finalize(() => this.awaited.delete(elementId))), elementId);
  }

  private followWindow(elementId: string): void {
    if (this.followed.has(elementId)) return;
    this.followed.add(elementId);
    const resized = fromEvent(window, 'resize').pipe(
      debounceTime(250),
      filter(() => !!document.getElementById(elementId)),
    );
    this.publishOn(resized, elementId);
  }

  private publishOn(event: Observable<unknown>, elementId: string): void {
    this.zone.runOutsideAngular(() =>
      event.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.zone.run(() => this.isMobile(elementId))),
    );
  }

  // For other brands.
  /** Returns the hint for an invalid password field: all rules, or only the missing ones, if any. */
  getPasswordInvalidReason(form: AbstractControl, isNewPassword = false): string | undefined {
    const control = form.get(isNewPassword ? 'newpassword' : 'password');
    const wrongLength = ['minlength', 'required', 'maxlength'].some((rule) => control?.hasError(rule));
    const opening = wrongLength
      ? ` ${this.text('Common.Labels.Include')}`
      : this.text('Error.password.password_must_include');
    if (!CoreEnvironment.showMissingPasswordRequirement) {
      return `${opening}  ${this.text('Error.password.password_requirements')}.`;
    }
    const missing = PASSWORD_RULES.filter(({ pattern }) => !pattern.test(control?.value ?? ''));
    return missing.length ? `${opening} ${missing.map(({ message }) => message).join(', ')}.` : undefined;
  }

  isIe11(): boolean {
    return !this.platform.is('hybrid') && /MSIE|Trident.*rv:11\./.test(navigator.userAgent);
  }
}
