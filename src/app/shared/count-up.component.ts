import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  NgZone,
  effect,
  inject,
  input,
} from '@angular/core';
import { groupDigits } from './group-digits';

const DURATION_MS = 4000;

/** Counts up to the value when it is loaded, and from there to each new value. A tap restarts the animation. */
@Component({
  selector: 'app-count-up',
  template: '',
  // As wide as the last number, so that nothing beside it moves.
  styles: `
    :host {
      display: inline-grid;
      justify-items: end;

      &::after {
        content: attr(data-to);
        height: 0;
        visibility: hidden;
      }
    }
  `,
  host: { '(click)': 'play(0)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CountUpComponent {
  readonly to = input.required<number | undefined>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly zone = inject(NgZone);
  private shown = 0;
  private frame = 0;

  constructor() {
    effect(() => this.play(this.shown));
    inject(DestroyRef).onDestroy(() => cancelAnimationFrame(this.frame));
  }

  protected play(from: number): void {
    const to = this.to();
    this.element.dataset['to'] = groupDigits(to);
    if (to === undefined) return this.show(to);
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    const start = performance.now();
    const step = (now: number) => {
      // The first frame may have begun before `start`.
      const part = isStill ? 1 : Math.min(Math.max(now - start, 0) / DURATION_MS, 1);
      this.show(part === 1 ? to : Math.round(from + (to - from) * (1 - 2 ** (-10 * part))));
      if (part < 1) this.frame = requestAnimationFrame(step);
    };
    cancelAnimationFrame(this.frame);
    // Sets the text directly, because sixty change detections per second would be too slow.
    this.zone.runOutsideAngular(() => step(start));
  }

  private show(value: number | undefined): void {
    this.shown = value ?? 0;
    this.element.textContent = groupDigits(value);
  }
}
