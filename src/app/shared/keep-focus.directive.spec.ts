import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { KeepFocusDirective } from './keep-focus.directive';

@Component({
  template: `
    <h2>Cards</h2>
    <ul keepFocus="li">
      @for (card of cards(); track card) {
        <li>
          {{ card }}<button>{{ 'Remove ' + card }}</button>
        </li>
      }
    </ul>
    <button id="other">Log Out</button>
  `,
  imports: [KeepFocusDirective],
})
class CardsPage {
  readonly cards = signal(['Visa', 'Amex', 'Discover']);
}

test('a removed line passes the focus to the next line, the last one or the heading; a focus elsewhere stays', async () => {
  const fixture = TestBed.createComponent(CardsPage);
  const page: HTMLElement = fixture.nativeElement;
  const content = document.createElement('ion-content');
  const dialog = document.createElement('ion-modal');
  dialog.innerHTML = '<button>Yes</button>';
  document.body.append(content, dialog);
  content.append(page);
  const { cards } = fixture.componentInstance;
  const remove = async (card: string, { from }: { from: string }) => {
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent === `Remove ${card}`)!.focus();
    document.querySelector<HTMLElement>(from)?.focus();
    cards.update((all) => all.filter((other) => other !== card));
    await fixture.whenStable();
  };
  const focused = () => document.activeElement!.textContent!.trim();
  await fixture.whenStable();

  await remove('Visa', { from: 'nowhere' });
  expect(focused()).toMatch(/^Amex/);
  await remove('Discover', { from: 'ion-modal button' });
  expect(focused()).toBe('Yes');
  dialog.remove();
  TestBed.tick();
  await fixture.whenStable();
  expect(focused()).toMatch(/^Amex/);
  await remove('Amex', { from: 'nowhere' });
  expect(focused()).toBe('Cards');

  cards.set(['Visa', 'Amex']);
  await fixture.whenStable();
  await remove('Visa', { from: '#other' });
  expect(focused()).toBe('Log Out');
});
