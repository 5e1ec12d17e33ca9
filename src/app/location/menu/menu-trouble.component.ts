import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { MenuTrouble } from '../../../core/menu/menu-arrival.base';
import { connectionHelp } from '../../../core/util/connection-help';
import { NoticeComponent } from '../../shared/notice.component';

const WORDS: Record<MenuTrouble, { title: string; text: string }> = {
  unreachable: { title: "We can't reach the menu", text: connectionHelp() },
  'no-orders': { title: 'No orders here right now', text: 'Try again in a moment, or choose another restaurant.' },
};

/** Shown in place of a menu that can't be displayed. */
@Component({
  selector: 'app-menu-trouble',
  template: `
    @let words = WORDS[trouble()];
    <app-notice role="alert" picture="pin" [header]="words.title" [isPage]="true">
      <p>{{ words.text }}</p>
      <button type="button" class="btn" (click)="retry.emit()">Try Again</button>
      <p><a class="link" routerLink="/order">Find Another Restaurant</a></p>
    </app-notice>
  `,
  styles: ':host { --picture-height: 10rem }',
  imports: [NoticeComponent, RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MenuTroubleComponent {
  readonly trouble = input.required<MenuTrouble>();
  readonly retry = output();
  protected readonly WORDS = WORDS;
}
