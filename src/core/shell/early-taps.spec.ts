/*
 * Checks with fake timers when a dialog that opens by itself begins to accept taps. The first test
 * follows clicks on the dialog's button, the second the `data-taps` value while a control of the
 * page is pressed.
 */
import { ignoreEarlyTaps } from './early-taps';

test('a dialog that opens without a tap ignores taps until the guest can have seen it', async () => {
  vi.useFakeTimers();
  const dialog = document.createElement('ion-alert');
  const button = dialog.appendChild(document.createElement('button'));
  const pressed = vi.fn();
  button.onclick = pressed;
  const tap = (age = 0) => {
    const event = new MouseEvent('click', { bubbles: true, detail: 1 });
    // An event's time can't be passed to its constructor, so it is defined here. `age` says how
    // long ago the finger tapped.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() - age });
    button.dispatchEvent(event);
  };
  const seen = ignoreEarlyTaps(dialog);
  await vi.advanceTimersByTimeAsync(5000); // the dialog is being created
  dialog.dispatchEvent(new Event('willPresent'));
  await vi.advanceTimersByTimeAsync(550);
  tap();
  expect(pressed).not.toHaveBeenCalled();
  button.click(); // by Enter or a screen reader
  expect(pressed).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(100);
  await seen;
  // Handled after about 650 ms, but tapped at about 550, which is before the limit of 600 and a
  // frame.
  tap(100); // on a busy phone
  expect(pressed).toHaveBeenCalledOnce();
  tap();
  expect(pressed).toHaveBeenCalledTimes(2);
});

test('a finger that presses the page before the guest has seen the dialog still reaches the page', async () => {
  vi.useFakeTimers();
  const dialog = document.createElement('ion-modal');
  const control = document.body.appendChild(document.createElement('button'));
  void ignoreEarlyTaps(dialog, { reachPage: true });
  dialog.dispatchEvent(new Event('willPresent'));
  await vi.advanceTimersByTimeAsync(350);
  control.setAttribute('data-pressed', '');
  // The 400 ms are over, but the pressed control delays the next stage until it is gone.
  await vi.advanceTimersByTimeAsync(300);
  expect(dialog.dataset['taps']).toBe('reach-page');
  control.remove();
  await vi.advanceTimersByTimeAsync(50);
  expect(dialog.dataset['taps']).toBe('reach-page-beside');
});
