import { ChangeDetectorRef, Directive, OnDestroy, inject, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { AppStateActions } from '../facade/app-state-actions.service';
import { CoreEnvironment } from '../settings/core-environment';
import { SeoService } from '../shell/seo.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** The page around the sign-in or the sign-up form. Each visit has a fresh form, and members have no business here. */
@Directive()
export abstract class AuthPageBase implements OnDestroy {
  readonly environment = CoreEnvironment;
  readonly showForm = signal(true);

  protected readonly actions = inject(AppStateActions);
  protected readonly router = inject(Router);
  protected readonly route = inject(ActivatedRoute);
  protected readonly state = inject(AppStateSelectors).now;
  private readonly seo = inject(SeoService);
  private readonly changes = inject(ChangeDetectorRef);

  ionViewWillEnter(): void {
    const { authentication, redirect } = this.state();
    if (authentication) void this.router.navigateByUrl(redirect || '/');
    this.openForm();
  }

  /** A page in the stack is not drawn any more: this once, so that nothing typed stays behind in the document. */
  ionViewDidLeave(): void {
    this.ngOnDestroy();
    this.changes.detectChanges();
  }

  ngOnDestroy(): void {
    this.showForm.set(false);
  }

  protected openForm(): void {
    this.showForm.set(true);
    this.seo.addSeoData(this.route);
  }
}
