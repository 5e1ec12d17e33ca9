/*
 * Tests the adapter together with the real carousel, in a page with three slides. The setup
 * defines the sizes and positions that a layout would give, and turns `scrollTo` into an immediate
 * scroll event. Timers are fake, so the tests advance them by 100 ms where a move has to end
 * first.
 */
import { Component, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { SlidesAdapter } from './slides.adapter';
import { SlidesComponent } from './slides.component';

const WIDTH = 300;

@Component({
  template: `<app-slides (slideChange)="arrived.push($event)">
    @for (dish of dishes(); track dish) {
      <section>
        <button type="button">{{ dish }}</button>
      </section>
    }
  </app-slides>`,
  imports: [SlidesComponent],
})
class PageComponent {
  readonly slides = viewChild.required(SlidesComponent);
  readonly arrived: number[] = [];
  readonly dishes = signal(['Soup', 'Salad', 'Shake']);
}

describe('SlidesAdapter', () => {
  test('does nothing without a carousel', async () => {
    const adapter = new SlidesAdapter();
    await adapter.slideNext();
    expect(await adapter.getActiveIndex()).toBeUndefined();
  });

  /** The test page has no layout, so this sets the positions of three slides. */
  function setUp() {
    vi.useFakeTimers();
    const fixture = TestBed.createComponent(PageComponent);
    const element: HTMLElement = fixture.nativeElement.querySelector('app-slides');
    // Dispatches the event itself, so that listeners run before the function returns.
    const scroll = (left: number) => {
      element.scrollLeft = left;
      element.dispatchEvent(new Event('scroll'));
    };
    // Configurable, because a later test changes the width again.
    Object.defineProperty(element, 'clientWidth', { value: WIDTH, configurable: true });
    // Jumps straight to the target, without the steps of a smooth scroll.
    element.scrollTo = ((options: ScrollToOptions) => scroll(options.left!)) as typeof element.scrollTo;
    // The slides start at 0, 300 and 600, each as wide as the carousel, so exactly one is visible
    // at a time.
    for (const [index, slide] of [...element.children].entries())
      Object.defineProperties(slide, { offsetLeft: { value: index * WIDTH }, offsetWidth: { value: WIDTH } });
    const page = fixture.componentInstance;
    const inert = () => [...element.children].map((slide) => slide.hasAttribute('inert'));
    return { page, fixture, element, inert, scroll, adapter: new SlidesAdapter(page.slides()) };
  }

  test('moves, emits the new index once, and makes the other slides inert', async () => {
    const { page, element, inert, adapter } = setUp();
    // The focus starts in a slide that is about to become inert. It must end on the new slide, as
    // expected below.
    element.querySelector('button')!.focus();
    await adapter.slideNext();
    expect(await adapter.getActiveIndex()).toBe(1);
    vi.advanceTimersByTime(100);
    expect(page.arrived).toEqual([1]);
    expect(inert()).toEqual([true, false, true]);
    expect(document.activeElement).toBe(element.children[1]);

    // There is no slide 9, so the carousel stops at the last one, index 2. With `false` as the
    // last argument the move isn't emitted, and `arrived` stays the same.
    await adapter.slideTo(9, 0, false);
    vi.advanceTimersByTime(100);
    expect(await adapter.getActiveIndex()).toBe(2);
    expect(page.arrived).toEqual([1]);
  });

  test('a slide that replaces the current one can be used', async () => {
    const { page, fixture, inert, adapter } = setUp();
    await adapter.update();
    expect(inert()).toEqual([false, true, true]);
    // Slides are tracked by dish, so the element of "Salad" is kept and becomes the first. It was
    // inert as the second slide, and must lose that although the index is still 0.
    page.dishes.set(['Salad', 'Shake', 'Fries']);
    fixture.detectChanges();
    expect(inert()[0]).toBe(false);
  });

  test('slides that become visible can be used, even if the page was hidden while the window changed', async () => {
    let resized!: () => void;
    const observer = class {
      constructor(changed: () => void) {
        // Keeps the callback, so that the test can report a new size whenever it wants.
        resized = changed;
      }
      observe() {}
      disconnect() {}
    };
    vi.stubGlobal('ResizeObserver', observer);
    const { fixture, element, inert } = setUp();
    const show = (clientWidth: number) => {
      Object.defineProperty(element, 'clientWidth', { value: clientWidth, configurable: true });
      resized();
      fixture.detectChanges();
    };
    show(WIDTH);
    expect(inert()).toEqual([false, true, true]);
    // A width of 0 is what a hidden page reports.
    show(0);
    // At 600 pixels, the slides at 0 and 300 fit. The third starts at 600, just outside, and stays
    // inert.
    show(2 * WIDTH);
    expect(inert()).toEqual([false, false, true]);
  });

  test('moves to a slide that the keyboard focuses', async () => {
    const { element, adapter } = setUp();
    // No method of the adapter is called here: the focus alone must move the carousel.
    element.children[1].querySelector('button')!.focus();
    expect(await adapter.getActiveIndex()).toBe(1);
  });

  test('a lock affects fingers, but not buttons', async () => {
    const { element, adapter, scroll } = setUp();
    await adapter.slideTo(1);
    // Lets the move to slide 1 end before the scrolls below, which act as a finger.
    vi.advanceTimersByTime(100);
    await adapter.lockSwipeToPrev(true);
    // Back towards slide 0, to 250. The lock returns it to 300, whereas the scroll forward to 350
    // is allowed, because only the way back is locked.
    scroll(WIDTH - 50);
    expect(element.scrollLeft).toBe(WIDTH);
    scroll(WIDTH + 50);
    expect(element.scrollLeft).toBe(WIDTH + 50);
    // The same direction as the refused scroll, but requested by code, so the lock doesn't apply.
    await adapter.slideTo(0);
    expect(element.scrollLeft).toBe(0);
  });
});
