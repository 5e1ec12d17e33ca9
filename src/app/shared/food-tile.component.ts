import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { Environment } from '../settings/environment';
import { patternClass } from './tile-pattern';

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
