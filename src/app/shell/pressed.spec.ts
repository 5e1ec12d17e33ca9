import { markPressed } from './pressed';

test('marks the pressed control until the finger scrolls, or until its page is visible', () => {
  vi.useFakeTimers();
  document.body.innerHTML = `
    <a><b>Menu</b></a>
    <label><input type="radio" /><b>Curbside</b></label>
    <button aria-disabled="true"><b>Add</b></button>
    <label><b>Name</b><input /></label>
    <main></main>`;
  const page = document.querySelector('main')!;
  const [menu, curbside, ...others] = document.querySelectorAll('b');
  const send = (type: string, target: Element = page) => target.dispatchEvent(new Event(type, { bubbles: true }));
  const marked = () => [...document.querySelectorAll('[data-pressed]')].map(({ textContent }) => textContent);
  const stop = markPressed();

  send('pointerdown', menu);
  expect(marked()).toEqual(['Menu']);
  send('pointercancel');
  expect(marked()).toEqual([]);

  send('pointerdown', menu);
  send('pointerup');
  page.className = 'on-way';
  vi.advanceTimersByTime(3000);
  expect(marked()).toEqual(['Menu']);
  page.className = 'ion-page-invisible';
  vi.advanceTimersByTime(3000);
  expect(marked()).toEqual(['Menu']);
  page.className = '';
  vi.advanceTimersByTime(100);
  expect(marked()).toEqual([]);

  send('pointerdown', menu);
  send('pointerup');
  send('pointerdown', curbside);
  vi.advanceTimersByTime(3000); // the timer of the first tap has no effect on the second
  expect(marked()).toEqual(['Curbside']);
  for (const other of others) {
    send('pointerdown', other);
    expect(marked()).toEqual([]);
  }
  menu.click(); // by a key
  expect(marked()).toEqual(['Menu']);
  vi.advanceTimersByTime(100);
  expect(marked()).toEqual([]);
  stop();
});
