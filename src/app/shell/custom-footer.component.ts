import { NgTemplateOutlet } from '@angular/common';
import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { Ga4EventDirective } from '../../core/analytics/ga4-event.directive';
import { FooterBase } from '../../core/shell/footer.base';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { Environment } from '../settings/environment';
import { FooterLink, FooterLinksData } from '../shared/footer-links.data';
import { NavClickPipe } from './nav-click.pipe';

/** A page's footer, if `showComponentFooter` is set. Hidden in the phone app, and if the page is in a dialog. */
@Component({
  selector: 'app-custom-footer',
  templateUrl: './custom-footer.component.html',
  styleUrl: './custom-footer.component.css',
  imports: [Ga4EventDirective, NavClickPipe, NgTemplateOutlet, RouterLink, SvgIconComponent, TranslatePipe],
})
export class CustomFooterComponent extends FooterBase {
  protected override readonly environment = Environment;
  protected readonly isShown =
    !!Environment.showComponentFooter && !Environment.isMobileApp && !inject(IonModalToken, { optional: true });
  protected readonly links = FooterLinksData.find(({ tenant }) => tenant === this.environment.apiClientId);
  protected readonly networks = ['facebook', 'twitter', 'youtube', 'instagram'] as const;

  getLinkClass({ linkLabel }: FooterLink): string {
    return `footer__primaryLinks__link-${linkLabel.replaceAll(' ', '-').toLowerCase()}`;
  }

  openExternalLink(address: string, event?: Event): void {
    event?.preventDefault();
    this.externalSite(address);
  }
}
