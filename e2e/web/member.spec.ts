import { expect } from '@playwright/test';
import {
  SALAD,
  addProduct,
  bagButton,
  button,
  confirmedOrder,
  expectAccessible,
  finalTotal,
  newMember,
  orderNumber,
  orderTotal,
  shown,
  signIn,
  startOrder,
  test,
} from '../guest';
import { placedOrders } from '../platform';

const TIME = /6:00 PM/i;

test(
  'a member orders for later with Zivar, reports the arrival and refills the bag',
  { tag: '@late' },
  async ({ page }) => {
    await page.goto('/');
    await button(page, 'Sign In').click();
    await page.getByRole('link', { name: 'Sign In', exact: true }).click();
    await expect(page.getByRole('heading', { name: 'Who’s Hungry?' })).toBeVisible();
    await expect(button(page, 'LogIn')).toBeDisabled();
    await signIn(page, await newMember());
    await expect(page).toHaveURL(/\/location$/);
    await expect(page.getByText('Hi There,')).toBeVisible();

    await startOrder(page);
    await addProduct(page, SALAD);
    await bagButton(page).click();
    const rewards = page.locator('#rewards-bag-swiper');
    await expect(rewards.getByText('Available Rewards and Offers')).toBeVisible();
    await expectAccessible(page, "a member's bag");

    await rewards.getByRole('button', { name: /^150/ }).click();
    await button(page, 'Redeem $3 Off').click();
    await expect(button(page, 'Remove $3 Off Reward')).toBeVisible();
    await expect(page.getByText(/Your Reward was added\./)).toBeVisible();
    await expect(shown(page, '-$3.00')).toBeVisible();

    await shown(page, /^Later$/).click();
    const hasTime = page.waitForResponse(
      async (answer) => /timewanted$/.test(answer.url()) && (await answer.json()).timewanted === '20261222 18:00',
    );
    await page.getByRole('combobox', { name: 'Time' }).filter({ visible: true }).selectOption('6:00 PM');
    await hasTime;
    await expect(page.getByRole('radio', { name: 'Later' }).filter({ visible: true })).toBeChecked();
    const price = await finalTotal(page);
    await button(page, 'Checkout').click();

    await expect(page.getByRole('heading', { name: 'Contact Information' })).toBeVisible();
    await expect(page.getByLabel(/first name/i)).toHaveValue('Ann');
    await expect(shown(page, TIME)).toBeVisible();
    await expect(shown(page, '-$3.00')).toBeVisible();
    await expect(orderTotal(page)).toHaveText(price);
    await expectAccessible(page, "a member's checkout");
    await button(page, 'Place Order').click();

    for (const text of ['Thank you, Ann!', 'Scheduled Pick Up Time:', 'Favorite this Order', 'Cancel Order'])
      await expect(shown(page, text)).toBeVisible();
    const order = await confirmedOrder(page);
    expect(`$${order.total.toFixed(2)}`).toBe(price);
    await expectAccessible(page, "a member's confirmation");

    await shown(page, 'Hi, Ann').click();
    await page.getByRole('link', { name: 'Recent and Favorite Orders' }).click();
    await expect(page).toHaveURL(/\/order\/recent$/);
    await expect(shown(page, 'Recent Orders')).toBeVisible();
    await expectAccessible(page, "a member's orders");
    await page
      .getByRole('button', { name: `Click to view your order with ${SALAD.product}` })
      .first()
      .click();
    const dialog = page.locator('ion-modal');
    for (const text of [/Scheduled/, TIME, `Order #${orderNumber(order)}`])
      await expect(dialog.getByText(text).first()).toBeVisible();

    await page.goto(`/order/arrival/${order.id}`);
    await expect(page.getByText('You are checked-in!')).toBeVisible();
    expect((await placedOrders('web')).find(({ id }) => id === order.id)?.arrivals).toBe(1);

    await page.goto('/order/recent');
    await page
      .getByRole('button', { name: `Click to reorder your order with ${SALAD.product}` })
      .first()
      .click();
    await expect(page).toHaveURL(/\/order\/my-bag$/);
    await expect(shown(page, SALAD.product)).toBeVisible();
  },
);
