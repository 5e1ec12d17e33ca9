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
import { merge } from 'rxjs';
import { AppLifecycle } from '../../../core/native/app-lifecycle.adapter';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { storeText } from '../../../core/util/browser-storage';
import { parseUrl } from '../../../core/util/parse-url';
import { BrazeService } from '../../analytics/braze.service';
import { ContentCardList, ContentCardView } from '../../analytics/content-card.model';
import { CustomNativeShellService } from '../custom-native-shell.service';
import { PagerComponent } from '../pager.component';

/** Milliseconds in which new cards still appear in a `steady` place. */
const FIRST_LOOK_MS = 1000;
/** Where a `reserved` place stores the height of its cards. */
const ROOM = 'offerRoom';
/** The height of a carousel in pixels, for the first start. */
const USUAL_ROOM = 197;

/** Marketing cards for a place on a page, one below the other or in a carousel. */
@Component({
  selector: 'app-content-cards',
  templateUrl: './content-cards.component.html',
  styleUrl: './content-cards.component.css',
  imports: [NgTemplateOutlet, PagerComponent, SlidesComponent],
  host: { '[class.skeleton]': 'room()', '[style.min-height.px]': 'room() || null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContentCardsComponent implements OnInit {
  /** The name of the place on the page. */
  readonly card = input.required<string>();
  /** Whether late cards wait until this component is created again, so that the content below doesn't move. */
  readonly steady = input(false, { transform: booleanAttribute });
  /** Whether only cards that are known when the place opens appear, because later ones would move a control. */
  readonly settled = input(false);
  /** Whether a `steady` place reserves the room that its cards had last time, because they arrive after the page. */
  readonly reserved = input(false, { transform: booleanAttribute });

  /** The reserved height in pixels, until the first cards arrive. */
  protected readonly room = signal(0);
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
  private readonly zone = inject(NgZone);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly openedAt = Date.now();
  /** Whether the page may be visible. */
  private isSeen = false;
  private asked = 0;

  ngOnInit(): void {
    this.zone.runOutsideAngular(() => setTimeout(() => (this.isSeen = true)));
    if (this.reserved()) this.room.set(Number(localStorage.getItem(ROOM) ?? USUAL_ROOM));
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
    else if (!list) this.room.set(0);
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
    if (this.isLate()) {
      // The editors' own pictures never expire.
      const isThere = ({ id, contentCard }: ContentCardView) => !contentCard || cards.some((card) => card.id === id);
      this.contentCards.update((shown) => shown.filter(isThere));
    } else {
      this.contentCards.set(cards);
      this.isCarousel.set(carousel);
    }
    if (!this.reserved()) return;
    this.room.set(0);
    afterNextRender({ read: () => this.storeRoom() }, { injector: this.injector });
  }

  /** Whether new cards would move content that the guest has seen. */
  private isLate(): boolean {
    if (this.settled()) return this.isSeen;
    return this.steady() && !this.room() && Date.now() - this.openedAt > FIRST_LOOK_MS;
  }

  private storeRoom(): void {
    const { firstElementChild: first, lastElementChild: last } = this.element;
    const height = first && last!.getBoundingClientRect().bottom - first.getBoundingClientRect().top;
    // A hidden page has no height.
    if (height !== 0) storeText(localStorage, ROOM, `${height ?? 0}`);
  }
}

function leavesApp(link: string): boolean {
  return parseUrl(link)?.protocol === 'https:';
}

function routeOf(link: string): string {
  const route = link.startsWith('/') ? link : `/${link}`;
  return ['/home', '/homepage'].includes(route) ? '/' : route;
}
