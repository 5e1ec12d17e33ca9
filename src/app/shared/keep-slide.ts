import { Signal, afterRenderEffect, untracked } from '@angular/core';
import { SlidesComponent } from '../../core/shell/slides.component';

/**
 * Keeps a carousel at the slide that the page has chosen. It opens there, and glides on to a slide beside it; to others it
 * jumps, for there is nothing to see on the way.
 */
export function keepSlide(slides: Signal<SlidesComponent | undefined>, index: Signal<number>): void {
  let known: SlidesComponent | undefined;
  afterRenderEffect(() => {
    const [carousel, target] = [slides(), index()];
    const isNew = carousel !== known;
    known = carousel;
    untracked(() => {
      if (!carousel) return;
      const isBeside = Math.abs(target - carousel.activeIndex) <= 1;
      carousel.slideTo(target, isNew || !isBeside ? 0 : undefined);
    });
  });
}
