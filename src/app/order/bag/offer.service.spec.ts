/*
 * Runs the offer service against a made-up basket, menu and router, and checks which items go into
 * the bag, which page opens and which alert appears. The tests share one helper, which starts an
 * offer and returns the result with functions and lists that record what happened. Where the
 * member must agree first, a test answers the question and then waits for the page, because the
 * service navigates in a promise that it doesn't await.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, basketAt, facadeWith, refusal, restaurant } from '../../../core/facade/facade-fixture';
import { Menu } from '../../../core/models/menu.model';
import { OloReward } from '../../../core/models/olo-reward.model';
import { OptionGroup } from '../../../core/models/option-group.model';
import { PendingOfferService } from '../pending-offer.service';
import { OfferService } from './offer.service';

/**
 * The two metadata keys match `key` and `keyword` of the reward below, which ties the product to
 * the offer. `role` says which part the product plays in it.
 */
const marked = (id: number, name: string, role?: string) => ({
  id,
  chainproductid: id,
  name,
  metadata: role && [
    { key: 'freexwy', value: 'true' },
    { key: 'deal', value: role },
  ],
});
const place = restaurant(101, { slug: 'main', name: 'Main Street' });
const reward = new OloReward({
  externalreference: '504',
  label: 'Deal',
  meta_data: { key: 'freexwy', keyword: 'deal', applicable_products: [] },
});
/**
 * One option is mandatory and none is chosen yet, so a form with this group can't be added and its
 * product must be opened.
 */
const bun = new OptionGroup({
  id: 7,
  mandatory: true,
  minselects: 1,
  maxselects: 1,
  options: [{ id: 71, name: 'Rye' }],
});

/** Chooses an offer for a free drink with a plate. */
async function choose(plate: string, answers: Answers = {}, { drink = 'primary_product' } = {}) {
  const pages: unknown[][] = [];
  const router = {
    // Joins the path, so that a test compares one string, such as
    // "/location/main/menu/food/plate".
    navigate: async (path: unknown[], { queryParams = {} } = {}) => pages.push([path.join('/'), queryParams]),
  };
  TestBed.configureTestingModule({ providers: [provideTranslateService(), { provide: Router, useValue: router }] });
  const basket = basketAt(101, { restaurant: place });
  // `answers` comes last, so that a test can replace a single default, such as a refusal for
  // `addToBasket`.
  const facade = facadeWith({ modifier: [], addToBasket: basket, validate: basket, getBasket: basket, ...answers });
  facade.dispatch('SET_BASKET', basket);
  const products = [marked(1, 'Drink', drink), marked(2, 'Plate', plate)];
  const menu = new Menu({ id: 1, categories: [{ id: 1, name: 'Food', products }] });
  // Must come before the offer proceeds, as in `RewardRedemption`: `linesAddedFor` returns nothing
  // if no earlier lines are known for this reference.
  TestBed.inject(PendingOfferService).markAttempt(reward.externalreference);
  const canApply = await TestBed.inject(OfferService).proceedProductByOffer(reward, menu, basket);
  // A function, because the number of requests changes while a test runs.
  const added = () => facade.sent.filter((name) => name === 'addToBasket').length;
  return { ...facade, canApply, added, pages, menu };
}

test('adds items without choices before the offer may be applied', async () => {
  const { canApply, added, pages } = await choose('conditional_product');
  expect([canApply, added(), pages]).toEqual([true, 2, []]);
});

test('shows why an item could not be added, and returns `false`', async () => {
  const { canApply, alerts } = await choose('conditional_product', { addToBasket: refusal(213, 'The fryer is cold.') });
  expect(canApply).toBe(false);
  expect(alerts()).toMatchObject([{ title: 'Oops!', description: ['The fryer is cold.'] }]);
});

test('adds items without choices only after the member has made the choices for the others', async () => {
  // The plate needs a choice although it has no option groups. The drink needs none, but must wait
  // too.
  const { canApply, added, pages, answer, menu } = await choose('conditional_product override');
  expect([canApply, added(), pages]).toEqual([false, 0, []]);
  answer(true);
  await vi.waitFor(() => expect(pages).toEqual([['/location/main/menu/food/plate', { offerId: '504' }]]));
  expect(added()).toBe(0);
  const chosen = basketAt(101, { restaurant: place, products: [{ id: 9, productId: 2, quantity: 1 }] });
  const offers = TestBed.inject(OfferService);
  expect(offers.linesAddedFor(reward, menu, chosen)).toEqual([expect.objectContaining({ id: 9 })]);
  // The items are evaluated in order, so the count is read after the wait: 1, for the drink alone.
  expect([await offers.addRemainingItems(reward, menu, chosen), added()]).toEqual([true, 1]);
});

test('opens the first product that needs a choice, and names the next one in the URL', async () => {
  // Both products get the group, so both are open: 1 is shown first and 2 is left for
  // `nextProduct`.
  const { pages, answer } = await choose('conditional_product', { modifier: [bun] });
  answer(true);
  await vi.waitFor(() =>
    expect(pages).toEqual([['/location/main/menu/food/drink', { offerId: '504', nextProduct: [2] }]]),
  );
});

test('shows an alert if the restaurant does not sell the items', async () => {
  // Both products have the conditional role, so the menu has none for the primary one.
  const { canApply, alerts } = await choose('conditional_product', {}, { drink: 'conditional_product' });
  expect(canApply).toBe(false);
  expect(alerts()[0].description).toEqual(["Main Street doesn't sell what this offer needs."]);
});
