import { NgTemplateOutlet } from '@angular/common';
import { AfterViewInit, Component, DOCUMENT, ElementRef, OnInit, inject, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { OrderModePageBase } from '../../core/shell/order-mode-page.base';
import { renderNow } from '../../core/shell/render-now';
import { SlidesComponent } from '../../core/shell/slides.component';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { PagerComponent } from '../shared/pager.component';
import { ONBOARDING_VIEWS } from './onboarding-views.data';

/** Introduces the phone app with four slides. If the URL has parameters, asks for the hand-off instead. */
@Component({
  selector: 'app-custom-order-mode',
  templateUrl: './custom-order-mode.component.html',
  styleUrl: './custom-order-mode.component.css',
  imports: [IonContent, NgTemplateOutlet, PagerComponent, RouterLink, SlidesComponent, SvgIconComponent, TranslatePipe],
})
export class CustomOrderModeComponent extends OrderModePageBase implements OnInit, AfterViewInit {
  override readonly environment = Environment;
  override onboardingSlides = Object.keys(ONBOARDING_VIEWS).map((template, index) => ({
    template,
    selected: index === 0,
  }));

  protected readonly views = ONBOARDING_VIEWS;
  protected readonly carousel = viewChild(SlidesComponent);
  private readonly document = inject(DOCUMENT);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly render = renderNow();

  ngOnInit(): void {
    void this.setLocationPermissionsStatus();
  }

  ngAfterViewInit(): void {
    this.toggleOnboardingClass(true);
  }

  /** Opens the recent orders instead if the onboarding is complete or the guest is a member. */
  override ionViewWillEnter(): void {
    const { mobileAppSettings, authentication } = this.state();
    if (!mobileAppSettings?.onboardingComplete && !authentication) super.ionViewWillEnter();
    else void this.router.navigate(['/order/recent'], { replaceUrl: true });
  }

  /**
   * Shows header and tabs together with the next page. Hides the slides at once, because Ionic does so only a frame later,
   * and the header would move them.
   */
  override ionViewDidLeave(): void {
    this.element.classList.add('ion-page-hidden');
    this.toggleOnboardingClass(false);
    super.ionViewDidLeave();
    this.render();
  }

  /** Checks whether the app may locate the phone, without asking the guest. */
  async setLocationPermissionsStatus(): Promise<void> {
    const isGranted = this.nativeShell.mayLocate();
    this.locationPermissionsEnabled = await isGranted.catch(() => this.locationPermissionsEnabled);
  }

  private toggleOnboardingClass(isOn: boolean): void {
    this.document.querySelector('ion-router-outlet')?.classList.toggle('onboarding', isOn);
  }
}
