import { TestBed } from '@angular/core/testing';
import { GuestPause } from './guest-pause.service';

test('waits until a second after the last use, also if that was earlier', async () => {
  vi.useFakeTimers();
  const guestPause = TestBed.inject(GuestPause);
  const begun = vi.fn();
  const waitsFor = async (milliseconds: number) => {
    void guestPause.begins().then(begun);
    await vi.advanceTimersByTimeAsync(milliseconds - 10);
    expect(begun).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(20);
    expect(begun).toHaveBeenCalledOnce();
    begun.mockClear();
  };
  await guestPause.begins();

  document.body.click();
  await vi.advanceTimersByTimeAsync(700);
  await waitsFor(300);

  const button = document.body.appendChild(document.createElement('button'));
  button.setAttribute('data-pressed', '');
  setTimeout(() => button.remove(), 1500);
  await waitsFor(2000);

  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  setTimeout(() => hidden.mockRestore(), 5500);
  await waitsFor(6000);
});
