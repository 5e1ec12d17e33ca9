/**
 * Focuses the first visible control of an option group that lacks a choice. The option forms give such a group the
 * class "incomplete", and also a card that opens one.
 */
export function focusMissingChoice(form: HTMLElement): void {
  const controls = form.querySelectorAll<HTMLElement>('.incomplete :is(input, button):enabled');
  const control = [...controls].find((entry) => !entry.closest('[hidden]'));
  control?.focus({ preventScroll: true });
  // In the middle of the screen, so that the group's name is visible, too.
  control?.scrollIntoView({ block: 'center' });
}
