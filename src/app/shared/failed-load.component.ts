import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { PageWork } from '../../core/shell/page-visit';
import { SvgIconComponent } from '../../core/shell/svg-icon.component';
import { connectionHelp } from '../../core/util/connection-help';
import { Environment } from '../settings/environment';
import { NoticeComponent } from './notice.component';

/**
 * Shows that something has failed, with a button to retry:
 * `<app-failed-load [work]="loading" message="Your orders did not load" />`.
 * With a picture, it replaces a list or a page, and can contain a link. Otherwise it is a short note.
 */
@Component({
  selector: 'app-failed-load',
  imports: [NoticeComponent, SvgIconComponent],
  template: `
    @if (picture(); as picture) {
      <app-notice
        role="alert"
        [picture]="picture"
        [header]="message()"
        [size]="isPage() ? 'h4' : 'h5'"
        [isPage]="isPage()"
      >
        <p class="soft">{{ help }}</p>
        <button type="button" class="btn" (click)="work().repeat()">Try Again</button>
        <ng-content />
      </app-notice>
    } @else {
      <div class="note note--error" role="alert">
        <svg type="warning-24"></svg>
        <p>
          {{ message() }} {{ hint }}
          <button type="button" class="link" (click)="work().repeat()">Try Again</button>
        </p>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .note .link {
      color: inherit;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FailedLoadComponent {
  readonly work = input.required<Pick<PageWork, 'repeat'>>();
  /** The text: a heading if there is a picture, otherwise a sentence. */
  readonly message = input.required<string>();
  readonly picture = input<string>();
  /** Whether the message is the page's title. */
  readonly isPage = input(false);

  protected readonly help = connectionHelp();
  /** Empty at a kiosk, where guests can't check the connection. */
  protected readonly hint = Environment.isKiosk ? '' : 'Check your connection.';
}
