import type { ComponentFixture } from '@angular/core/testing';

/** A component under test as a person meets it: she reads it, and taps what she can name. */
export function screenOf(fixture: ComponentFixture<unknown>, element: HTMLElement = fixture.nativeElement) {
  const settle = () => fixture.whenStable();

  /** The control with this name: its label for screen readers, else its text. */
  const control = <T extends HTMLElement = HTMLElement>(name: string | RegExp): T => {
    const controls = [...element.querySelectorAll<T>('button, a, input, select, textarea, label, [role=button]')];
    const found = controls.find((entry) => {
      if (entry.closest('[hidden]')) return false;
      const named = (entry.ariaLabel ?? entry.textContent ?? '').replace(/\s+/g, ' ').trim();
      return typeof name === 'string' ? named === name : name.test(named);
    });
    if (!found) throw new Error(`There is no control "${name}" in: ${element.textContent?.replace(/\s+/g, ' ')}`);
    return found;
  };

  return {
    element,
    settle,
    control,
    async tap(name: string | RegExp): Promise<void> {
      control(name).click();
      await settle();
    },
    /** What stands there to be read, in the whole screen or in the first part that fits. */
    text: (selector?: string) =>
      ((selector ? element.querySelector(selector) : element)?.textContent ?? '').replace(/\s+/g, ' ').trim(),
  };
}
