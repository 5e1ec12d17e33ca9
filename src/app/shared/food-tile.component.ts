import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { Environment } from '../settings/environment';

/** The background pattern for food, by a word in the name of its category or reward. */
const PATTERNS: [word: RegExp, wrap: string][] = [
  [/breakfast/i, 'stripe'],
  [/burger|combo/i, 'leaf'],
  [/chicken|sandwich|plate|nugget/i, 'gingham'],
  [/side|salad|fries/i, 'seed'],
  [/shake|drink/i, 'crinkle'],
];

/** Returns the class with the background pattern of a category or reward. */
export function patternClass(categorySlug: string | null | undefined): string {
  return `tile--${PATTERNS.find(([word]) => word.test(categorySlug ?? ''))?.[1] ?? 'grill'}`;
}

/** A picture of food on the background pattern of its category. Shows a leaf if the picture doesn't load. */
@Component({
  selector: 'app-food-tile',
  host: { class: 'tile', '[class]': 'wrap()' },
  template: `<img [src]="shown()" [alt]="alt()" loading="lazy" decoding="async" (error)="missing.set(src())" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FoodTileComponent {
  readonly src = input.required<string>();
  readonly alt = input('');
  /** The slug of the category, or the name of a reward. */
  readonly category = input<string | null>();

  protected readonly missing = signal('');
  protected readonly shown = computed(() =>
    this.missing() === this.src() ? (Environment.emptyProductImage ?? '') : this.src(),
  );
  protected readonly wrap = computed(() => patternClass(this.category()));
}
