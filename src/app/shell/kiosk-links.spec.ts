import { keepGuestsInApp } from './kiosk-links';

test('removes links that leave the app, also those that are added or changed later', async () => {
  const page = document.createElement('main');
  page.innerHTML = '<a href="tel:9375550101">1</a><a href="/order">2</a><a href="https://maps.example">3</a>';
  const links = () => [...page.querySelectorAll('a[href]')].map(({ textContent }) => textContent).join('');
  const stop = keepGuestsInApp(page);
  expect(links()).toBe('2');
  page.insertAdjacentHTML('beforeend', '<p><a href="//other.example">4</a><a href="/">5</a></p>');
  page.querySelector('a')!.href = 'mailto:ann@example.com';
  await vi.waitFor(() => expect(links()).toBe('25'));
  stop();
});
