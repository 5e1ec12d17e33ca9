import { ChangeDetectorRef, Directive, OnDestroy, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { CoreEnvironment } from '../settings/core-environment';
import { SeoService } from '../shell/seo.service';
import { WayBack } from '../shell/way-back.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';

/** The page around the sign-in or sign-up form. By default, each visit has a new form, and members are redirected. */
@Directive()
export abstract class AuthPageBase implements OnDestroy {
  readonly environment = CoreEnvironment;
  readonly showForm = signal(true);

  protected readonly route = inject(ActivatedRoute);
  protected readonly state = inject(AppStateSelectors).now;
  protected readonly wayBack = inject(WayBack);
  private readonly seo = inject(SeoService);
  private readonly changes = inject(ChangeDetectorRef);

  ionViewWillEnter(): void {
    if (this.state().authentication) void this.wayBack.returnToPage();
    this.openForm();
  }

  /** Angular no longer updates a hidden page. So update it once more, to remove the passwords from the document. */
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
