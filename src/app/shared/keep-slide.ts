import { Signal, afterRenderEffect, untracked } from '@angular/core';
import { SlidesComponent } from '../../core/shell/slides.component';

/** Keeps a carousel at the selected slide. Opens there, moves smoothly to a neighbour, and jumps to other slides. */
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
