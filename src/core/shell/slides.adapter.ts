import type { SlidesComponent } from './slides.component';

/**
 * How a page steers one carousel. Each operation answers once the carousel has been told, not once the slide stands
 * still. Without a carousel nothing happens.
 */
export class SlidesAdapter {
  constructor(private readonly slides?: SlidesComponent) {}

  async getActiveIndex(): Promise<number | undefined> {
    return this.slides?.activeIndex;
  }

  /** The speed 0 jumps; any other moves at the browser's pace. */
  async slideTo(index: number, speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideTo(index, speed, runCallbacks);
  }

  async slideNext(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideNext(speed, runCallbacks);
  }

  async slidePrev(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slidePrev(speed, runCallbacks);
  }

  /** Locks hold back the finger only. */
  async lockSwipeToPrev(lock: boolean): Promise<void> {
    this.slides?.allowSlidePrev.set(!lock);
  }

  async lockSwipeToNext(lock: boolean): Promise<void> {
    this.slides?.allowSlideNext.set(!lock);
  }

  async lockSwipes(lock: boolean): Promise<void> {
    this.slides?.allowTouchMove.set(!lock);
  }

  async update(): Promise<void> {
    this.slides?.update();
  }
}
