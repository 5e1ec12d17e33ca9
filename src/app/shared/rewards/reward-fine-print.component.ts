/*
 * Shows either the details or the terms of a reward, chosen by `currentTab`. If the chosen text
 * has an overflow, the template first ends it with "..." and offers a button; a tap on it calls
 * `showMore`, which makes the overflow appear in place of the dots. Without an overflow there is
 * no button.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsAndTerms } from './details-and-terms.util';

/**
 * Both names are also keys of `DetailsAndTerms` and of `expanded`, so the template can look up the
 * text and its state with the same value.
 */
type Part = 'details' | 'terms';

/** Details and terms of a reward, in two tabs. Long texts are cut at first. */
@Component({
  selector: 'app-reward-fine-print',
  template: `
    <div class="tabs" role="group" aria-label="Fine Print">
      @for (part of parts; track part) {
        <button type="button" [attr.aria-pressed]="part === currentTab()" (click)="onTabChange(part)">
          {{ (part === 'details' ? 'Loyalty.Modals.footer-left-tab' : 'Loyalty.Modals.footer-right-tab') | translate }}
        </button>
      }
    </div>
    @let part = currentTab();
    @let more = part === 'details' ? detailsAndTerms().detailsOverflow : detailsAndTerms().termsOverflow;
    @let isCut = more && !expanded()[part];
    <p class="text" [class.terms]="part === 'terms'">
      <span [textContent]="detailsAndTerms()[part] + (isCut ? '...' : more)"></span>&ngsp;
      @if (more) {
        <button
          type="button"
          class="link"
          [attr.aria-expanded]="!isCut"
          [textContent]="isCut ? 'Read More' : 'Read Less'"
          (click)="showMore(part)"
        ></button>
      }
    </p>
  `,
  imports: [TranslatePipe],
  styles: `
    .text {
      min-height: 2.75rem; /* avoids a jump if the other tab is short */
      margin-top: var(--space-3);
      white-space: pre-line;
    }
    .terms {
      text-align: start;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RewardFinePrintComponent {
  readonly detailsAndTerms = input.required<DetailsAndTerms>();

  protected readonly parts: Part[] = ['details', 'terms'];
  protected readonly currentTab = signal<Part>('details');
  /**
   * Kept for each tab, so a text that was opened is still open after a switch to the other tab and
   * back.
   */
  protected readonly expanded = signal<Record<Part, boolean>>({ details: false, terms: false });

  protected onTabChange(part: Part): void {
    this.currentTab.set(part);
  }

  protected showMore(part: Part): void {
    // Makes a new object because a signal compares by identity; changing the old one in place
    // wouldn't update the view.
    this.expanded.update((expanded) => ({ ...expanded, [part]: !expanded[part] }));
  }
}
