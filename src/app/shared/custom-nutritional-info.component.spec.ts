import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { facadeWith, offline, restaurant } from '../../core/facade/facade-fixture';
import { Disclaimers } from '../../core/models/disclaimers.model';
import { AppStateActionType } from '../../core/state/app-state';
import { CustomNutritionalInfoComponent } from './custom-nutritional-info.component';

const GLOBAL = 9;
const notes = (disclaimer: string, code?: string, description = 'Leaf') => {
  const images = [{ groupname: 'desktop-disclaimer', description, filename: 'leaf.webp', url: '/leaf.webp' }];
  return new Disclaimers({ disclaimers: [{ disclaimer, code, images }] });
};

async function open(disclaimers: unknown) {
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const { dispatch, sent } = facadeWith({ disclaimers }, { globalMenuId: GLOBAL });
  const fixture = TestBed.createComponent(CustomNutritionalInfoComponent);
  const element: HTMLElement = fixture.nativeElement;
  const settle = async () => {
    await new Promise((resolve) => setTimeout(resolve));
    fixture.detectChanges();
  };
  const choose = (id: number) => {
    dispatch(AppStateActionType.SET_LOCATION, restaurant(id));
    return settle();
  };
  await settle();
  return { element, choose, sent, text: () => element.querySelector('p')?.innerHTML };
}

const icon = (alt = 'Leaf') => `<img class="disclaimer-icon" src="/leaf.webp" alt="${alt}">`;
const link = '<a href="http://localhost:3000/demo/outside?site=mapleys/nutrition.pdf" target="_blank">here</a>';

test.each([
  ['a star', notes('* Raw *', '*'), `${icon()} Raw ${icon()}`],
  ['brackets', notes('(V) Very Vegan', '(V)'), `${icon()} Very Vegan`],
  ['quotes', notes('V', 'V', '"<b>"'), icon('&quot;&lt;b&gt;&quot;')],
  ['a script', notes('Hot <script>alert(1)</script><img src="x" onerror="alert(1)">'), 'Hot <img src="x">'],
  ['a word to link', notes('There: <i title="here">here</i>'), `T${link}: <i title="here">here</i>`],
  ['a word in the picture', notes('V Look here, here', 'V', 'here'), `${icon('here')} Look ${link}, here`],
  ['a finished link', notes(`See ${link}, here`), `See ${link}, here`],
])('a note with %s', async (_, disclaimers, shown) => {
  expect((await open(disclaimers)).text()).toBe(shown);
});

test('shows each restaurant’s notes, keeps them after a failure, and falls back to the global notes', async () => {
  const none = new Disclaimers({ disclaimers: [] });
  const answers: Record<number, unknown> = { [GLOBAL]: notes('For all'), 1: notes('Ours'), 2: offline(), 3: none };
  const { choose, sent, text } = await open(({ id }: { id: number }) => answers[id]);
  expect(text()).toBe('For all');
  await choose(1);
  await choose(1);
  expect([text(), sent.length]).toEqual(['Ours', 2]);
  await choose(2);
  expect(text()).toBe('Ours');
  await choose(3);
  expect(text()).toBe('For all');
});
