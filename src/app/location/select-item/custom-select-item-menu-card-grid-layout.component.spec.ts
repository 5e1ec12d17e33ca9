import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, Params, provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { MemberSession } from '../../../core/api/member-session.service';
import { AppStateActions } from '../../../core/facade/app-state-actions.service';
import { basketAt, facadeWith, restaurant } from '../../../core/facade/facade-fixture';
import { Menu } from '../../../core/models/menu.model';
import { PunchhReward } from '../../../core/models/punchh.model';
import { User } from '../../../core/models/user.model';
import { screenOf } from '../../../core/util/screen-fixture';
import { CustomOloOrderingService } from '../../api/custom-olo-ordering.service';
import { CustomAppStateActions } from '../../facade/custom-app-state-actions.service';
import { PunchhHelperService } from '../../shared/rewards/punchh-helper.service';
import { CustomSelectItemMenuCardGridLayoutComponent } from './custom-select-item-menu-card-grid-layout.component';

const ANN = new User({ emailaddress: 'ann@example.com' });
const bag = (...quantities: number[]) =>
  basketAt(1, { products: quantities.map((quantity, index) => ({ id: index + 1, productId: index + 1, quantity })) });

interface Visit {
  /** Key of the member's offer. */
  key?: string;
  query?: Params;
  member?: User | null;
  quantities?: number[];
  /** Whether the menu marks the burgers as part of the offer. */
  isSold?: boolean;
}

/** Opens the page for an offer that needs burgers. */
async function open({ key, query = {}, member = ANN, quantities = [], isSold = true }: Visit) {
  const params = { slug: 'main', offerId: '508' };
  const offer = key && new PunchhReward({ reward_id: 508, meta_data: JSON.stringify({ key, keyword: 'deal' }) });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provideRouter([{ path: '**', children: [] }]),
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { params, queryParams: query }, params: of(params), queryParams: of(query) },
      },
      { provide: AppStateActions, useExisting: CustomAppStateActions },
      { provide: PunchhHelperService, useValue: { getRewardById: async () => offer } },
    ],
  });
  const marks = [key ?? '', isSold ? 'deal' : 'other'].map((mark) => ({ key: mark, value: 'primary_product' }));
  const products = ['Classic', 'Bacon'].map((name, index) => ({ id: index + 1, name, metadata: marks }));
  const menu = new Menu({ id: 1, categories: [{ id: 1, name: 'Burgers', products }] });
  const place = restaurant(1, { slug: 'main', name: 'Main Street', menu });
  const clients = { location: place, menu, localMenu: menu, modifier: [], disclaimers: {} };
  const facade = facadeWith(clients, {}, CustomAppStateActions, [CustomOloOrderingService]);
  facade.dispatch('AUTHENTICATE', member);
  facade.dispatch('SET_LOCATION', place);
  facade.dispatch('SET_MENU', menu);
  facade.dispatch('SET_BASKET', bag(...quantities));
  const fixture = TestBed.createComponent(CustomSelectItemMenuCardGridLayoutComponent);
  fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  return { ...facade, ...screenOf(fixture) };
}

const button = (control: (name: string) => HTMLButtonElement) => control('Loyalty.Select_Item_Page.apply_offer');

test('a bundle can be applied when it is complete', async () => {
  const { control, text, dispatch } = await open({ key: 'bundle3', quantities: [1] });
  expect(text('h1')).toBe('Select 2 items (1/3 chosen) and “Apply Offer” when finished');
  expect(button(control).disabled).toBe(true);
  dispatch('SET_BASKET', bag(1, 3));
  await vi.waitFor(() => expect(text('h1')).toContain('Select 0 items (4/3 chosen)'));
  expect(button(control).disabled).toBe(false);
});

test('an offer for up to three items accepts fewer', async () => {
  const { control, text } = await open({ key: 'uptox3' });
  expect(text('h1')).toContain('Select up to 3 items (0/3 chosen)');
  expect(button(control).disabled).toBe(false);
});

test('the basket decides which item is next, even if the URL is older', async () => {
  const { text, dispatch } = await open({ key: 'bogo2forChoice', query: { selectAmount: '2' } });
  expect(text('h1')).toBe('Loyalty.Select_Item_Page.select_first_item');
  dispatch('SET_BASKET', bag(1));
  await vi.waitFor(() => expect(text('h1')).toBe('Loyalty.Select_Item_Page.select_second_item'));
});

test('an offer that loads after a sign-out isn’t for the next member', async () => {
  const { dispatch, text } = await open({ member: null });
  const answers: ((offer?: PunchhReward) => void)[] = [];
  const read = vi.spyOn(TestBed.inject(PunchhHelperService), 'getRewardById');
  read.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  dispatch('AUTHENTICATE', ANN);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  TestBed.inject(MemberSession).end();
  dispatch('AUTHENTICATE', new User({ emailaddress: 'bob@example.com' }));
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]();
  answers[0](new PunchhReward({ reward_id: 508 }));
  await vi.waitFor(() => expect(text('h1')).toBe("This offer isn't in your account"));
});

test.each<[string, Visit, string]>([
  ['a guest', { key: 'freex', member: null }, 'Sign in to use this offer'],
  ['a member without the offer', {}, "This offer isn't in your account"],
  ['a member whose restaurant lacks the items', { key: 'freex', isSold: false }, 'Not on this menu'],
])('%s sees why there is nothing to choose', async (_, visit, header) => {
  const { text } = await open(visit);
  expect(text('h1')).toBe(header);
});
