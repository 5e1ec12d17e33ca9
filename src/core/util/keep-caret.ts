/**
 * Runs `change`, which formats the text of the field. Then puts the caret after the same number of digits as before,
 * because it has jumped to the end.
 */
export function keepCaret(field: HTMLInputElement, change: () => void): void {
  const { value, selectionStart } = field;
  const textBefore = value.slice(0, selectionStart ?? undefined);
  change();
  // Only with focus, because Safari moves the focus with the caret: https://github.com/mui/mui-x/pull/9072
  if (textBefore === value || !field.matches(':focus')) return;
  const count = textBefore.replace(/\D/g, '').length;
  const [start] = field.value.match(`^(\\D*\\d){${count}}`) ?? [field.value];
  field.setSelectionRange(start.length, start.length);
}
