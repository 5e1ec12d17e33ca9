import { expect, type Page } from '@playwright/test';
import { START_ORDER, button, expectAccessible, search, tabBar, test } from '../guest';

/** Opens the finder. The phone app first shows its slides, then its home page. */
test.beforeEach(async ({ page }, { project }) => {
  await page.goto('/');
  if (project.name === 'phone') {
    await page.getByText('Continue as Guest').click();
    await tabBar(page).filter({ hasText: 'Order' }).click();
  }
  await expect(page.getByLabel(/enter location address/)).toBeVisible();
});

/** Opens a URL without a reload of the app, like a link in an editor's text or in a message. */
const follow = (page: Page, address: string) =>
  page.evaluate((to) => {
    history.pushState(null, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);

test('the menu drawer takes the focus, and returns it', async ({ page }, { project }) => {
  const opener = project.name === 'phone' ? tabBar(page).filter({ hasText: 'Account' }) : button(page, 'Sign In');
  await opener.focus();
  await page.keyboard.press('Enter');
  const drawer = page.getByRole('dialog', { name: 'Account menu' });
  await expect(drawer).toBeFocused();
  await expect(drawer.getByRole('link', { name: 'Privacy Policy' }).last()).toBeInViewport();
  await expectAccessible(page, 'the drawer');
  await page.keyboard.press('Escape');
  await expect(drawer).toBeHidden();
  await expect(opener).toBeFocused();
});

test('an unknown URL opens a page with a link to the finder', async ({ page }) => {
  await follow(page, '/no/such/page');
  await expect(page).toHaveURL(/\/not-found$/);
  await expect(page).toHaveTitle("Page Not Found | Mapley's");
  await expect(page.getByText("Can't find what you are looking for?")).toBeVisible();
  await expectAccessible(page, 'the page for unknown addresses');
  await page.getByRole('link', { name: 'Start Order' }).click();
  await expect(page.getByLabel(/enter location address/).filter({ visible: true })).toBeVisible();
});

test('after a lost connection, a page opens at the next attempt', async ({ page, context }, { project }) => {
  test.skip(project.name === 'phone', 'the phone app contains all its code');
  await context.setOffline(true);
  await follow(page, '/locations');
  const alert = page.getByRole('dialog', { name: 'No Internet Connection' });
  await expect(alert).toBeVisible();
  await button(page, 'Not Now').click();
  await expect(alert).toHaveCount(0);

  await context.setOffline(false);
  let arrive = () => {};
  const arrival = new Promise<void>((done) => (arrive = done));
  await page.route('**/*.js*', (route) => arrival.then(() => route.continue()));
  await follow(page, '/locations');
  await expect(page.locator('.on-way'), 'the line that tells of a page under way').toBeVisible();
  arrive();
  await expect(page).toHaveTitle(/Locations Near Me/);
  await expect(page.locator('.on-way')).toHaveCount(0);
});

test('an alert shows why no order can start, and returns the focus to the button', async ({ page }, { project }) => {
  const refusal = encodeURI('num=200&message=The kitchen is full');
  await page.route('**/baskets/create', (route) =>
    route.continue({ headers: { ...route.request().headers(), 'x-demo-fail': refusal } }),
  );
  await search(page, 'Dayton');
  const begin = button(page, START_ORDER);
  await begin.focus();
  await page.keyboard.press('Enter');

  // The phone app shows most alerts in the phone's own style.
  const role = project.name === 'phone' ? 'alertdialog' : 'dialog';
  const alert = page.getByRole(role, { name: "Sorry, Something's Wrong" });
  await expect(alert).toBeVisible();
  await expect(page.getByText('The kitchen is full')).toBeVisible();
  await expect(button(page, 'Okay')).toBeFocused();
  await expectAccessible(page, 'an alert');
  await page.keyboard.press('Enter');
  await expect(alert).toHaveCount(0);
  await expect(begin).toBeFocused();

  await page.unroute('**/baskets/create');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/main-street\/menu/);
});
