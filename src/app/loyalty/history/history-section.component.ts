/*
 * Keeps count of the pages shown in one tab, and moves the focus to the first row that a further
 * page adds. The groups arrive whole as an input, so loading more only raises a signal and
 * requests nothing.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  input,
  signal,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { SvgIconComponent } from '../../../core/shell/svg-icon.component';
import { NoticeComponent } from '../../shared/notice.component';
import { HistoryPaginationDonePipe, HistoryPaginationPipe } from './history-pagination';
import { HistoryGroup, HistoryTab, linesOf, valueOf } from './reward-history';

/** The grouped events of one tab. If there are more, a "Load More" button shows them. */
@Component({
  selector: 'app-history-section',
  templateUrl: './history-section.component.html',
  styleUrl: './history-section.component.css',
  imports: [
    HistoryPaginationDonePipe,
    HistoryPaginationPipe,
    NoticeComponent,
    RouterLink,
    SvgIconComponent,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HistorySectionComponent {
  readonly tab = input.required<HistoryTab>();
  readonly groups = input.required<HistoryGroup[]>();

  protected readonly page = signal(1);
  /**
   * A template reaches only members of its class, so the imported functions are repeated as
   * fields.
   */
  protected readonly linesOf = linesOf;
  protected readonly valueOf = valueOf;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  /** Focuses the first new event, because the button may disappear. */
  protected loadMore(): void {
    const rows = () => this.host.querySelectorAll<HTMLElement>('.events > li');
    // Counted before the page changes: with 10 rows, index 10 is the first new one.
    const known = rows().length;
    this.page.update((page) => page + 1);
    // The new rows exist only after the render, so they are queried again then. The injector is
    // passed because an event handler has no injection context.
    afterNextRender(() => rows()[known]?.focus({ preventScroll: true }), { injector: this.injector });
  }
}
