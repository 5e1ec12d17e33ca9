import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  NgZone,
  OnInit,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { storeText } from '../../../core/util/browser-storage';
import { parseUrl } from '../../../core/util/parse-url';
import { BrazeService } from '../../analytics/braze.service';
import { ContentCardList, ContentCardView } from '../../analytics/content-card.model';
import { CustomNativeShellService } from '../custom-native-shell.service';
import { PagerComponent } from '../pager.component';

/** Where a `reserved` place stores the height of its cards for the next start. */
const ROOM = 'offerRoom';
/** The height of a carousel in pixels, for the first start. */
const USUAL_ROOM = 197;
/** How many pixels the content below a `steady` place may move. No tap misses its target by this. */
const UNNOTICED = 8;

/** Marketing cards for a place on a page, one below the other or in a carousel. */
@Component({
  selector: 'app-content-cards',
  templateUrl: './content-cards.component.html',
  styleUrl: './content-cards.component.css',
  imports: [NgTemplateOutlet, PagerComponent, SlidesComponent],
  host: {
    '[class.skeleton]': 'isAwaited()',
    '[class.vacant]': '!shown().length && !isAwaited()',
    '[hidden]': '!shown().length && !room()',
    '[style.min-height.px]': 'room() || null',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContentCardsComponent implements OnInit {
  /** The name of the place on the page. */
  readonly card = input.required<string>();
  /**
   * Whether the content below must not move while the guest sees the page. Then the place keeps its height, and cards that
   * need more wait until the guest returns to the page or to the app.
   */
  readonly steady = input(false, { transform: booleanAttribute });
  /** Whether a `steady` place reserves the height that its cards had last time, because they arrive after the page. */
  readonly reserved = input(false, { transform: booleanAttribute });

  /** Whether the place is reserved, and its first cards haven't arrived. */
  protected readonly isAwaited = signal(false);
  /** The height in pixels that the place keeps. */
  protected readonly room = computed(() => (this.steady() ? this.visitHeight() : 0));
  /** The greatest height of the cards since the guest has returned to the page. */
  private readonly visitHeight = signal(0);
  private readonly list = signal<ContentCardList>({ cards: [], carousel: false });
  readonly contentCards = computed(() => this.list().cards);
  readonly isCarousel = computed(() => this.list().carousel);
  protected readonly shown = computed(() =>
    this.contentCards().filter(({ image, title, description }) => image || title || description),
  );

  private readonly braze = inject(BrazeService);
  private readonly shell = inject(CustomNativeShellService);
  private readonly router = inject(Router);
  private readonly resume = inject(AppLifecycle).resume;
  private readonly destroyRef = inject(DestroyRef);
  private readonly zone = inject(NgZone);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The height of the present cards. */
  private height = 0;
  /** Whether the guest may see the page. */
  private isSeen = false;
  private asked = 0;

  ngOnInit(): void {
    if (this.reserved()) this.height = Number(localStorage.getItem(ROOM) ?? USUAL_ROOM);
    this.isAwaited.set(this.height > 0);
    this.braze.init();
    this.braze.cardUpdates.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.updateCards());
    this.resume.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.enter());
    this.enter();
  }

  /** Shows the present cards. Call this when the guest returns to the page. */
  enter(): void {
    this.visitHeight.set(this.height);
    this.isSeen = false;
    void this.updateCards();
    this.zone.runOutsideAngular(() => setTimeout(() => (this.isSeen = true)));
  }

  async updateCards(): Promise<void> {
    const question = ++this.asked;
    const list = await this.braze.showContentCards(this.card()).catch(() => null);
    // Keep the cards after a failure, and ignore all but the last request.
    if (list && question === this.asked) this.show(list);
    else if (!list) this.isAwaited.set(false);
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

  private show(list: ContentCardList): void {
    const before = this.list();
    const mayGrow = !this.steady() || !this.isSeen || this.isAwaited();
    this.isAwaited.set(false);
    this.list.set(list);
    const check = () => {
      const height = this.measure();
      // The browser never draws cards that are too high, because this replaces them before the next frame.
      if (height > this.room() + UNNOTICED && !mayGrow) this.list.set(remaining(before, list));
      else this.keep(height);
    };
    afterNextRender({ read: check }, { injector: this.injector });
  }

  private measure(): number {
    const { firstElementChild: first, lastElementChild: last } = this.element;
    return first ? Math.round(last!.getBoundingClientRect().bottom - first.getBoundingClientRect().top) : 0;
  }

  private keep(height: number): void {
    // A hidden page has no height.
    if (!height && this.shown().length) return;
    this.height = height;
    this.visitHeight.update((highest) => Math.max(highest, height));
    if (this.reserved()) storeText(localStorage, ROOM, `${height}`);
  }
}

/** Returns the cards without those that have ended. The editors' own pictures never end. */
function remaining({ cards, carousel }: ContentCardList, now: ContentCardList): ContentCardList {
  const isThere = ({ id, contentCard }: ContentCardView) => !contentCard || now.cards.some((card) => card.id === id);
  return { cards: cards.filter(isThere), carousel };
}

function leavesApp(link: string): boolean {
  return parseUrl(link)?.protocol === 'https:';
}

function routeOf(link: string): string {
  const route = link.startsWith('/') ? link : `/${link}`;
  return ['/home', '/homepage'].includes(route) ? '/' : route;
}
