import { Signal, afterRenderEffect, untracked } from '@angular/core';
import { SlidesComponent } from '../../core/shell/slides.component';

/** Keeps a carousel at the slide that the page has chosen: it opens there, and moves there with each later choice. */
export function keepSlide(slides: Signal<SlidesComponent | undefined>, index: Signal<number>): void {
  let known: SlidesComponent | undefined;
  afterRenderEffect(() => {
    const [carousel, target] = [slides(), index()];
    const speed = carousel === known ? undefined : 0;
    known = carousel;
    untracked(() => carousel?.slideTo(target, speed));
  });
}
