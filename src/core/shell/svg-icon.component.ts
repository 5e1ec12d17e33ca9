import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/**
 * One icon of the sprite: `<svg type="close-16"></svg>`. The number in its name is its size in pixels, which styles may
 * change. An icon only accompanies: the name for screen readers belongs to the control around it.
 */
@Component({
  selector: 'svg[type]',
  host: { class: 'icon', 'aria-hidden': 'true', '[attr.width]': 'size()', '[attr.height]': 'size()' },
  template: '<svg:use [attr.href]="href()" />',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SvgIconComponent {
  readonly type = input.required<string>();
  protected readonly href = computed(() => `assets/images/sprite.svg#${this.type()}`);
  protected readonly size = computed(() => `${Number(/\d+/.exec(this.type())?.[0] ?? 24) / 16}rem`);
}
