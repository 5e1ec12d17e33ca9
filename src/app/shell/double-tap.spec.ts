import { ignoreDoubleTaps } from './double-tap';

/** Two pages, each with a control at the same place, and what was pressed there. */
function pages() {
  document.body.innerHTML =
    '<main class="ion-page"><button>+</button></main><main class="ion-page"><a>Dressing</a></main>';
  const pressed: string[] = [];
  const [plus, dressing] = document.querySelectorAll<HTMLElement>('button, a');
  for (const control of [plus, dressing]) control.addEventListener('click', () => pressed.push(control.textContent));
  const send = (type: string, control: Element, time: number, x = 100) => {
    const event = new MouseEvent(type, {
      bubbles: true,
      cancelable: true,
      clientX: x,
      detail: type === 'click' ? 1 : 0,
    });
    Object.defineProperty(event, 'timeStamp', { value: time });
    control.dispatchEvent(event);
  };
  const tap = (control: Element, time: number, x?: number) => {
    send('pointerdown', control, time, x);
    send('click', control, time + 5, x);
  };
  return { pressed, plus, dressing, send, tap };
}

test('the second tap of a double tap does nothing on another page, but separate taps count', () => {
  const stop = ignoreDoubleTaps();
  const { pressed, plus, dressing, send, tap } = pages();
  const expectPressed = (...names: string[]) => expect(pressed.splice(0)).toEqual(names);
  const open = (path: string) => history.replaceState(null, '', path);

  open('/menu');
  for (const time of [1000, 1020, 1040]) tap(plus, time);
  expectPressed('+', '+', '+');
  open('/product');
  tap(dressing, 1340);
  expectPressed();
  tap(dressing, 1341);
  expectPressed('Dressing');

  open('/menu');
  tap(plus, 2000);
  open('/product');
  tap(dressing, 2050, 150);
  expectPressed('+', 'Dressing');

  tap(plus, 3000);
  tap(dressing, 3050); // in a dialog on the same page
  expectPressed('+', 'Dressing');

  send('pointerdown', plus, 4000);
  send('click', dressing, 4010); // the page has changed under the finger
  expectPressed();
  dressing.click(); // by Enter or a screen reader
  expectPressed('Dressing');
  open('/');
  stop();
});
