import type { SlidesComponent } from './slides.component';

/**
 * Controls a carousel. Each method resolves when the movement starts, not when it ends. Without a carousel, nothing
 * happens.
 */
export class SlidesAdapter {
  constructor(private readonly slides?: SlidesComponent) {}

  async getActiveIndex(): Promise<number | undefined> {
    return this.slides?.activeIndex;
  }

  /** 0 jumps. Any other speed is the browser's own. */
  async slideTo(index: number, speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideTo(index, speed, runCallbacks);
  }

  async slideNext(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideNext(speed, runCallbacks);
  }

  async slidePrev(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slidePrev(speed, runCallbacks);
  }

  /** Locks affect only fingers. */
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
