import { TestBed } from '@angular/core/testing';
import { TemplateService } from './template.service';

const address = 'https://scripts/card.js';
const elements = () => document.head.querySelectorAll(`script[src="${address}"]`);

test('loads a script again only after a failure', async () => {
  const templates = TestBed.inject(TemplateService);

  const failing = templates.loadScript(address);
  elements()[0].dispatchEvent(new Event('error'));
  expect(await failing).toMatchObject({ script: address, loaded: false });
  expect(templates.scripts).not.toHaveProperty([address]);

  const loading = [templates.loadScript(address), templates.loadScript(address)];
  expect(elements()).toHaveLength(1);
  elements()[0].dispatchEvent(new Event('load'));
  const answer = { script: address, loaded: true, status: 'Loaded' };
  expect(await Promise.all(loading)).toEqual([answer, answer]);
  expect(await templates.loadScript(address)).toMatchObject({ loaded: true, status: 'Already Loaded' });
  elements()[0].remove();
});

test('stops waiting for a script after `giveUpAfter`', async () => {
  vi.useFakeTimers();
  const loading = TestBed.inject(TemplateService).loadScript(address, { giveUpAfter: 1000 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(await loading).toMatchObject({ loaded: false });
  expect(elements()).toHaveLength(0);
});
