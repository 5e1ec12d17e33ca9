import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  afterRenderEffect,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Brand } from '../settings/brands.data';
import { CloseButtonComponent } from '../shared/close-button.component';
import { closeOnBack } from '../shared/close-on-back';
import { CustomNavbarBase } from './custom-navbar.base';
import { NavClickPipe } from './nav-click.pipe';
import { ACCOUNT_LINKS } from './nav-flyout-links.data';

const TOAST_MS = 5500;

/** The menu drawer, with the account's pages and the company's legal pages. */
@Component({
  selector: 'nav-flyout',
  templateUrl: './nav-flyout.component.html',
  styleUrl: './nav-flyout.component.css',
  host: {
    '[class.open]': 'mobileMenuOpen()',
    '[class.still]': 'isTalkBackEnabled()',
    '[attr.inert]': "mobileMenuOpen() ? null : ''",
    '(document:keydown.escape)': 'closeByKey($event)',
  },
  imports: [CloseButtonComponent, Ga4EventDirective, NavClickPipe, RouterLink, SvgIconComponent],
})
export class NavFlyoutComponent extends CustomNavbarBase {
  /** Whether Android's screen reader is active. Then the drawer isn't animated. */
  readonly isTalkBackEnabled = input(false);

  private readonly injector = inject(Injector);
  private readonly drawer = viewChild.required<ElementRef<HTMLElement>>('drawer');
  private opener: Element | null = null;

  /** Helps to find a device's requests in the platform's log. Hidden in production. */
  readonly traceId = this.environment.envName?.includes('prod') ? null : sessionStorage.getItem('gv_trace_id');

  protected readonly brand = Brand;
  protected readonly accountLinks = ACCOUNT_LINKS;
  protected readonly legalLinks = [
    { label: 'Privacy Policy', address: this.privacyLink },
    ...(this.privacyCALink ? [{ label: 'CCPA Compliance', address: this.privacyCALink }] : []),
    { label: 'Terms & Conditions', address: this.genTermsLink },
    { label: 'Do Not Sell My Info', address: this.doNotSellMyInfoLink },
    { label: 'A.D.A. Compliance Statement', address: this.adaComplianceLink },
    { label: 'Animal Welfare', address: this.animalWelfareLink },
  ];

  constructor() {
    super();
    void this.getAppVersion();
    closeOnBack(this.mobileMenuOpen, () => this.close());
    afterRenderEffect(() => {
      const isOpen = this.mobileMenuOpen();
      // Keep the focus out of the page behind the drawer. Visible bars stay available.
      document.querySelector('ion-router-outlet')?.toggleAttribute('inert', isOpen);
      if (!isOpen) return;
      this.opener = document.activeElement;
      const drawer = this.drawer().nativeElement;
      drawer.scrollTop = 0; // always opens at its top
      drawer.focus();
    });
  }

  /** Closes the drawer and returns the focus to the control that opened it. For links, see `closeForLink`. */
  protected close(): void {
    if (!this.mobileMenuOpen()) return;
    this.toggleMobileMenu();
    afterNextRender(() => (this.opener as HTMLElement | null)?.focus(), { injector: this.injector });
  }

  /** Closes the drawer wherever the focus is, except in a dialog above, which closes first. */
  protected closeByKey({ target }: Event): void {
    if (!(target as Element).closest('ion-modal, ion-alert')) this.close();
  }

  protected closeForLink(): void {
    if (this.mobileMenuOpen()) this.toggleMobileMenu();
  }

  async copyTraceId(): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.traceId ?? '');
      const { ToastController } = await import('./toast-kit');
      const toast = await this.injector.get(ToastController).create({
        message: 'Copied Trace Id To Clipboard',
        duration: TOAST_MS,
        position: 'bottom',
        icon: 'checkmark-circle-outline',
      });
      await toast.present();
    } catch {
      // Without the clipboard, the guest can still read the id.
    }
  }
}
