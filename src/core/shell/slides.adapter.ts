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

  /** With `speed` 0, shows the slide without a movement. Otherwise, the browser chooses the speed. */
  async slideTo(index: number, speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideTo(index, speed, runCallbacks);
  }

  async slideNext(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slideNext(speed, runCallbacks);
  }

  async slidePrev(speed?: number, runCallbacks?: boolean): Promise<void> {
    this.slides?.slidePrev(speed, runCallbacks);
  }

  /** Prevents a finger from moving to the previous slide. Buttons still can. */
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
