import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  OnInit,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { merge } from 'rxjs';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { BrazeService } from '../../analytics/braze.service';
import { ContentCardList, ContentCardView } from '../../analytics/content-card.model';
import { CustomNativeShellService } from '../custom-native-shell.service';
import { PagerComponent } from '../pager.component';

/** Milliseconds in which new cards still appear in a `steady` place. */
const FIRST_LOOK_MS = 1000;

/** Marketing cards for a place on a page, one below the other or in a carousel. */
@Component({
  selector: 'app-content-cards',
  templateUrl: './content-cards.component.html',
  styleUrl: './content-cards.component.css',
  imports: [NgTemplateOutlet, PagerComponent, SlidesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContentCardsComponent implements OnInit {
  /** The name of the place on the page. */
  readonly card = input.required<string>();
  /** Whether late cards wait until this component is created again, so that the content below doesn't move. */
  readonly steady = input(false, { transform: booleanAttribute });
  /** Whether the content below a `steady` place is already shown. */
  readonly settled = input(false);

  readonly contentCards = signal<ContentCardView[]>([]);
  readonly isCarousel = signal(false);
  protected readonly shown = computed(() =>
    this.contentCards().filter(({ image, title, description }) => image || title || description),
  );

  private readonly braze = inject(BrazeService);
  private readonly shell = inject(CustomNativeShellService);
  private readonly router = inject(Router);
  private readonly resume = inject(AppLifecycle).resume;
  private readonly destroyRef = inject(DestroyRef);
  private readonly openedAt = Date.now();
  private asked = 0;

  ngOnInit(): void {
    this.braze.init();
    merge(this.braze.cardUpdates, this.resume)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.updateCards());
    void this.updateCards();
  }

  async updateCards(): Promise<void> {
    const question = ++this.asked;
    const list = await this.braze.showContentCards(this.card()).catch(() => null);
    // Keep the cards after a failure, and ignore all but the last request.
    if (list && question === this.asked) this.show(list);
  }

  protected cardClickHandler(card: ContentCardView): void {
    if (!card.link) return;
    this.braze.logContentCardClick(card.contentCard);
    if (leavesApp(card.link)) this.shell.launchBrowser(card.link);
    else void this.router.navigateByUrl(routeOf(card.link));
  }

  protected addressOf({ link }: ContentCardView): string | null {
    if (!link) return null;
    return leavesApp(link) ? link : routeOf(link);
  }

  /** Returns the picture's description. A link without any text is named "Offer", because links need a name. */
  protected imageTextOf({ imageText, link, title, description }: ContentCardView): string {
    return imageText ?? (link && !title && !description ? 'Offer' : '');
  }

  private show({ cards, carousel }: ContentCardList): void {
    const isLate = this.settled() || Date.now() - this.openedAt > FIRST_LOOK_MS;
    if (this.steady() && isLate) {
      const isThere = ({ id }: ContentCardView) => cards.some((card) => card.id === id);
      this.contentCards.update((shown) => shown.filter(isThere));
    } else {
      this.contentCards.set(cards);
      this.isCarousel.set(carousel);
    }
  }
}

function leavesApp(link: string): boolean {
  return URL.canParse(link) && new URL(link).protocol === 'https:';
}

function routeOf(link: string): string {
  const route = link.startsWith('/') ? link : `/${link}`;
  return ['/home', '/homepage'].includes(route) ? '/' : route;
}
