import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { Environment } from '../settings/environment';

/** The wrapping paper of each category, by a word of its name, or of the food of which a reward speaks. */
const WRAPS: [word: RegExp, wrap: string][] = [
  [/breakfast/i, 'stripe'],
  [/burger|combo/i, 'leaf'],
  [/chicken|sandwich|plate|nugget/i, 'gingham'],
  [/side|salad|fries/i, 'seed'],
  [/shake|drink/i, 'crinkle'],
];

/** The class of the wrap on which the food of a category lies. */
export function wrapOf(categorySlug: string | null | undefined): string {
  return `tile--${WRAPS.find(([word]) => word.test(categorySlug ?? ''))?.[1] ?? 'grill'}`;
}

/** A dish on the wrap of its category. A leaf takes the place of a picture that can't be had. */
@Component({
  selector: 'app-food-tile',
  host: { class: 'tile', '[class]': 'wrap()' },
  template: `<img [src]="shown()" [alt]="alt()" loading="lazy" decoding="async" (error)="missing.set(src())" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FoodTileComponent {
  readonly src = input.required<string>();
  readonly alt = input('');
  /** The slug of the category. */
  readonly category = input<string | null>();

  protected readonly missing = signal('');
  protected readonly shown = computed(() =>
    this.missing() === this.src() ? (Environment.emptyProductImage ?? '') : this.src(),
  );
  protected readonly wrap = computed(() => wrapOf(this.category()));
}
