import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { Category } from '../../../core/models/category.model';
import { SlidesComponent } from '../../../core/shell/slides.component';
import { Environment } from '../../settings/environment';
import { PagerComponent } from '../../shared/pager.component';
import { wideWindow } from '../../shared/wide-window';
import { baseCategoryName } from './category-name';

const SLIDE_SIZE = 4;
/** How long the strip doesn't move after a tap, so that a double tap hits the same category. */
const DOUBLE_TAP = 600;

/** The categories of a menu: a scrolling strip on a phone, slides in a wide window, and rows at a kiosk. */
@Component({
  selector: 'app-category-bar',
  templateUrl: './category-bar.component.html',
  styleUrl: './category-bar.component.css',
  imports: [NgTemplateOutlet, PagerComponent, RouterLink, SlidesComponent],
  host: { '(pointerdown)': 'noteTap()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CategoryBarComponent {
  readonly categories = input.required<Category[]>();
  readonly selected = input<Category | null>(null);
  readonly menuLink = input.required<string>();
  /** Counts the visits of the page. Each visit scrolls to the selected category. */
  readonly visits = input(0);

  readonly categorySlides = computed(() => {
    const categories = this.categories();
    const count = Math.ceil(categories.length / SLIDE_SIZE);
    return Array.from({ length: count }, (_, index) => categories.slice(index * SLIDE_SIZE, (index + 1) * SLIDE_SIZE));
  });
  /** The slide with the selected category; -1 if no slide has it, 0 if none is selected. */
  readonly initialCategorySlideIndex = computed(() => {
    const chosen = this.selected();
    return chosen ? this.categorySlides().findIndex((group) => group.some(({ name }) => name === chosen.name)) : 0;
  });

  /** A reloaded menu has a new record of the same category, but the name is the same. */
  private readonly chosenName = computed(() => this.selected()?.name);
  private readonly isWide = wideWindow();
  /** A kiosk shows all categories at once. */
  protected readonly hasSlides = computed(() => this.isWide() && !Environment.isKiosk);
  protected readonly baseCategoryName = baseCategoryName;
  private readonly bar = viewChild<ElementRef<HTMLElement>>('bar');
  private readonly categorySlider = viewChild<SlidesComponent>('categorySlider');

  private tappedAt = -DOUBLE_TAP;
  private waiting?: ReturnType<typeof setTimeout>;

  constructor() {
    afterRenderEffect(() => this.showChosenCategory());
  }

  /** Focuses the selected category, unless another element has the focus. */
  focusChosenCategory(): void {
    if (document.activeElement === document.body) this.chosenLink()?.focus({ preventScroll: true });
  }

  nextCategorySlide(): void {
    this.categorySlider()?.slideNext();
  }

  prevCategorySlide(): void {
    this.categorySlider()?.slidePrev();
  }

  protected noteTap(): void {
    this.tappedAt = performance.now();
  }

  /**
   * Moves the strip to a category that the keyboard has focused, because browsers don't scroll to a partly visible one.
   * Never scrolls the page, which may have to stay at its position after Back.
   */
  protected showFocused({ target }: Event): void {
    const [link, strip] = [target as HTMLElement, this.bar()!.nativeElement];
    const left = link.offsetLeft - strip.scrollLeft;
    const isCut = left < 0 || left + link.offsetWidth > strip.clientWidth;
    if (!isCut || !link.matches(':focus-visible')) return;
    strip.scrollTo({ left: link.offsetLeft - (strip.clientWidth - link.offsetWidth) / 2 });
  }

  /** Keeps equal slides when the menu is reloaded. */
  protected categorySlidesTrack(group: Category[]): string {
    return group.map(({ id }) => id).join('|');
  }

  private chosenLink(): HTMLElement | null | undefined {
    return this.bar()?.nativeElement.querySelector<HTMLElement>('#selected-category');
  }

  /** Scrolls the bar, but not the page. */
  private showChosenCategory(): void {
    this.visits();
    this.chosenName();
    const slide = this.initialCategorySlideIndex();
    const slider = this.categorySlider();
    if (slider) {
      const isElsewhere = slide > 0 || (slide === 0 && untracked(() => slider.activeIndex) > 0);
      if (isElsewhere) slider.slideTo(slide, 0, false);
      return;
    }
    this.moveStrip();
  }

  private moveStrip(behavior: ScrollBehavior = 'instant'): void {
    const wait = this.tappedAt + DOUBLE_TAP - performance.now();
    clearTimeout(this.waiting);
    if (wait > 0) {
      this.waiting = setTimeout(() => this.moveStrip('auto'), wait);
      return;
    }
    const strip = this.bar()?.nativeElement;
    if (!strip) return;
    // Runs once, between the browser's layout and the first visible frame. Measuring now would compute the layout twice.
    const layout = new ResizeObserver(() => {
      layout.disconnect();
      const link = this.chosenLink();
      if (!link) return;
      strip.scrollTo({ left: link.offsetLeft - parseFloat(getComputedStyle(strip).paddingLeft), behavior });
    });
    layout.observe(strip);
  }
}
