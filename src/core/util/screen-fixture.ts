import type { ComponentFixture } from '@angular/core/testing';

/** Uses a component in a test like a guest: reads its text, and finds controls by their names. */
export function screenOf(fixture: ComponentFixture<unknown>, element: HTMLElement = fixture.nativeElement) {
  const settle = () => fixture.whenStable();

  /** Finds a control by its label for screen readers, or else by its text. */
  const control = <T extends HTMLElement = HTMLElement>(name: string | RegExp): T => {
    const controls = [...element.querySelectorAll<T>('button, a, input, select, textarea, label, [role=button]')];
    const found = controls.find((entry) => {
      if (entry.closest('[hidden]')) return false;
      const named = (entry.ariaLabel ?? entry.textContent).replace(/\s+/g, ' ').trim();
      return typeof name === 'string' ? named === name : name.test(named);
    });
    if (!found) throw new Error(`There is no control "${name}" in: ${element.textContent.replace(/\s+/g, ' ')}`);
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
    /** The text of the component, or of the first matching element. */
    text: (selector?: string) =>
      ((selector ? element.querySelector(selector) : element)?.textContent ?? '').replace(/\s+/g, ' ').trim(),
  };
}
