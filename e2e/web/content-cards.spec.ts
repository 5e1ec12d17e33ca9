import { expect } from '@playwright/test';
import { expectAccessible, holdRequests, test } from '../guest';

for (const width of [1280, 390]) {
  test(`offers load only with consent, and do not move the search field, ${width} px wide`, async ({
    page,
    context,
  }) => {
    const asked: string[] = [];
    page.on('request', (request) => request.url().includes('/stub/cards/') && asked.push(request.url()));
    await page.setViewportSize({ width, height: 844 });
    await page.goto('/');
    const search = page.getByLabel(/enter location address/);
    await expect(search).toBeVisible();
    const isWide = width > 1000;
    if (isWide) await expect(page.locator('app-content-cards img')).toHaveAttribute('src', /triple/);
    expect(asked).toEqual([]);

    await context.addCookies([{ name: 'OptanonConsent', value: 'groups=C0003%3A1', url: 'http://localhost:3000' }]);
    const letGo = await holdRequests(page, /content_cards\/sync$/);
    await page.reload();
    await expect(search).toBeVisible();
    const place = await search.boundingBox();
    await page.clock.runFor('00:02');
    letGo();
    await expect(page.getByText('Smoky Bacon is back')).toBeVisible();
    if (isWide) await expect(page.getByRole('link', { name: "What is new at Mapley's" })).toBeVisible();
    expect(await search.boundingBox()).toEqual(place);
    await expectAccessible(page, 'the finder with offers');
  });
}
