import { TestBed } from '@angular/core/testing';
import { TemplateService } from './template.service';

/** Lets the last added script end as told. */
function end(event: 'load' | 'error') {
  const script = document.head.querySelector('script[src="https://scripts/card.js"]:last-of-type')!;
  script.dispatchEvent(new Event(event));
  script.remove();
}

test('a script that failed is asked for again, one that loaded is not', async () => {
  const templates = TestBed.inject(TemplateService);
  const address = 'https://scripts/card.js';

  const failing = templates.loadScript(address);
  end('error');
  expect(await failing).toMatchObject({ script: address, loaded: false });
  expect(templates.scripts).not.toHaveProperty([address]);

  const loading = templates.loadScript(address);
  end('load');
  expect(await loading).toEqual({ script: address, loaded: true, status: 'Loaded' });
  expect(await templates.loadScript(address)).toMatchObject({ loaded: true, status: 'Already Loaded' });
});
