import {
  AfterContentChecked,
  Component,
  DestroyRef,
  ElementRef,
  NgZone,
  ViewEncapsulation,
  afterNextRender,
  afterRenderEffect,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';

export interface SlideOptions {
  /** Whether a finger can move the slides. Buttons always can. */
  allowTouchMove?: boolean;
  allowSlidePrev?: boolean;
  /** Whether the height follows the current slide instead of the tallest one. */
  autoHeight?: boolean;
}

/**
 * A carousel: `<app-slides aria-label="…" (slideChange)="…"><section>…</section> … </app-slides>`. The browser moves
 * the slides (scroll snap). A slide fills the width unless the page sets a smaller `flex-basis`. Slides outside the
 * view are inert, so that Tab and screen readers skip them.
 */
@Component({
  selector: 'app-slides',
  host: {
    role: 'group',
    'aria-roledescription': 'carousel',
    '[class.fixed]': '!allowTouchMove()',
    '[class.auto-height]': 'options().autoHeight',
    '[attr.tabindex]': 'allowTouchMove() ? 0 : null',
  },
  template: '<ng-content />',
  styleUrl: './slides.component.css',
  encapsulation: ViewEncapsulation.None,
})
export class SlidesComponent implements AfterContentChecked {
  readonly options = input<SlideOptions>({});
  /** Emits the index of the slide when a movement has ended, unless `runCallbacks` was `false`. */
  readonly slideChange = output<number>();

  readonly allowTouchMove = linkedSignal(() => this.options().allowTouchMove ?? true);
  readonly allowSlidePrev = linkedSignal(() => this.options().allowSlidePrev ?? true);
  readonly allowSlideNext = signal(true);

  private readonly active = signal(0);
  /** The slides at the last check. Also changes if one slide replaces another, because the new one must be measured. */
  private readonly content = signal<HTMLElement[]>([], { equal: hasSameEntries });
  /** 0 while the page is hidden. So it changes when the guest returns, perhaps with another size of the window. */
  private readonly width = signal(0);
  /** How many whole slides are visible. The arrows move by this number. */
  private readonly step = signal(1);
  /** The number of positions. The last slides share the last position. */
  readonly stops = computed(() => Math.max(1, this.content().length - this.step() + 1));

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);
  /** The element that scrolls the page; `undefined` without `ion-content`, for example in a dialog. */
  private scroller?: HTMLElement;
  private pause?: ReturnType<typeof setTimeout>;
  /** Whether `slideTo` has started the current movement. `allowSlidePrev` and `allowSlideNext` limit only fingers. */
  private movedByButton = false;
  private silent = false;

  constructor() {
    afterNextRender(async () => (this.scroller = await this.host.closest('ion-content')?.getScrollElement()));
    this.zone.runOutsideAngular(() => {
      this.host.addEventListener('scroll', () => this.follow(), { passive: true });
      this.host.addEventListener('focusin', ({ target }) => this.showFocused(target as HTMLElement));
    });
    const size = new ResizeObserver(() => this.width.set(this.host.clientWidth));
    size.observe(this.host);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.pause);
      size.disconnect();
    });
    afterRenderEffect(() => {
      this.content();
      this.width();
      untracked(() => this.measure());
    });
  }

  ngAfterContentChecked(): void {
    this.content.set(this.slides);
  }

  /** The index of the first visible slide. `slideTo` changes it at once, a finger when the movement ends. */
  get activeIndex(): number {
    return this.active();
  }
  private get slides(): HTMLElement[] {
    return Array.from(this.host.children) as HTMLElement[];
  }

  slideTo(index: number, speed?: number, runCallbacks = true): void {
    const target = Math.max(0, Math.min(index, this.slides.length - this.step()));
    const left = this.positionOf(target);
    this.active.set(target);
    this.slides[target]?.removeAttribute('inert');
    if (Math.abs(this.host.scrollLeft - left) < 2) return;
    this.movedByButton = true;
    this.silent = !runCallbacks;
    this.host.scrollTo({ left, behavior: speed === 0 ? 'instant' : 'auto' });
  }

  slideNext(speed?: number, runCallbacks?: boolean): void {
    this.slideTo(this.activeIndex + this.step(), speed, runCallbacks);
  }

  slidePrev(speed?: number, runCallbacks?: boolean): void {
    this.slideTo(this.activeIndex - this.step(), speed, runCallbacks);
  }

  /** Call it after slides were added, removed or resized. */
  update(): void {
    this.slideTo(this.activeIndex, 0, false);
    this.measure();
  }

  private measure(): void {
    const { clientWidth } = this.host;
    if (!clientWidth) return; // hidden
    this.step.set(Math.floor((clientWidth + 1) / (this.slides[0]?.offsetWidth || Infinity)) || 1);
    this.hideOthers();
  }

  /** Moves to a slide that the keyboard has focused, because browsers don't scroll to a partly visible one. */
  private showFocused(focused: HTMLElement): void {
    const index = this.slides.findIndex((slide) => slide.contains(focused));
    if (index < 0 || !focused.matches(':focus-visible')) return;
    const left = this.positionOf(index) - this.host.scrollLeft;
    if (left < -2 || left + this.slides[index].offsetWidth > this.host.clientWidth + 2) this.slideTo(index);
  }

  private follow(): void {
    if (!this.movedByButton) {
      this.enforceLock();
      this.showNeighbours();
    }
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.finishMove(), 100);
  }

  /** Prevents a finger from moving in a locked direction. */
  private enforceLock(): void {
    const here = this.positionOf(this.activeIndex);
    const moved = this.host.scrollLeft - here;
    const isAllowed = moved < 0 ? this.allowSlidePrev() : this.allowSlideNext();
    if (moved && !isAllowed) this.host.scrollTo({ left: here, behavior: 'instant' });
  }

  private finishMove(): void {
    const distances = this.slides.map((_, index) => Math.abs(this.host.scrollLeft - this.positionOf(index)));
    this.active.set(distances.indexOf(Math.min(...distances)));
    this.movedByButton = false;
    this.hideOthers();
    if (!this.silent) this.zone.run(() => this.slideChange.emit(this.activeIndex));
    this.silent = false;
  }

  /** Shows the slides next to the current one, because slides outside the view may have no height. */
  private showNeighbours(): void {
    for (const side of [-1, 1]) this.slides[this.activeIndex + side]?.removeAttribute('inert');
  }

  private hideOthers(): void {
    const { scrollLeft, clientWidth } = this.host;
    if (!clientWidth) return;
    if (this.options().autoHeight) this.keepPlace();
    const active = this.slides[this.activeIndex];
    for (const [index, slide] of this.slides.entries()) {
      const left = this.positionOf(index) - scrollLeft;
      const isOutside = slide !== active && (left > clientWidth - 2 || left + slide.offsetWidth < 2);
      // An inert slide loses the focus, for example if the guest has tapped a button inside it. So focus the new slide.
      if (isOutside && slide.contains(document.activeElement)) focusOn(active);
      slide.toggleAttribute('inert', isOutside);
    }
  }

  /**
   * Before a lower slide, keeps the page long enough for its scroll position. Otherwise the browser would scroll back,
   * and move the slides away from the finger.
   */
  private keepPlace(): void {
    if (!this.scroller) return;
    const { scrollTop, scrollHeight, clientHeight } = this.scroller;
    const below = scrollHeight - clientHeight - scrollTop;
    const height = scrollTop > 0 ? this.host.offsetHeight - below : 0;
    this.host.style.minHeight = `${Math.max(height, 0)}px`;
  }

  private positionOf(index: number): number {
    const [first, slide] = [this.slides[0], this.slides[index]];
    return slide ? slide.offsetLeft - first.offsetLeft : 0;
  }
}

function hasSameEntries<T>(list: readonly T[], other: readonly T[]): boolean {
  return list.length === other.length && list.every((entry, index) => entry === other[index]);
}

function focusOn(slide: HTMLElement): void {
  slide.tabIndex = -1;
  slide.focus({ preventScroll: true });
}
