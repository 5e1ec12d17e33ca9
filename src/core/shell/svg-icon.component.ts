import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/**
 * An icon of the sprite: `<svg type="close-16"></svg>`. The number in its name is its size in pixels, which styles can
 * change. Hidden from screen readers, so the control around it needs a name.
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
