import { ComponentFixture, TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, vi } from 'vitest';
import { Environment } from './app/settings/environment';
import { CoreEnvironment } from './core/settings/core-environment';

const { waitFor } = vi;
vi.waitFor = (happened, limit = 10_000) => waitFor(happened, limit);

// Also renders the last change. If a timer ends at that moment, Angular counts as stable before it has rendered.
const { whenStable } = ComponentFixture.prototype;
ComponentFixture.prototype.whenStable = async function () {
  await whenStable.call(this);
  TestBed.tick();
};

// Each test begins with the settings, clock and storage of a new start.
const untouchedSettings = [Environment, CoreEnvironment].map((settings) => [settings, { ...settings }]);

beforeEach(() => {
  // The test's window has no screen and no layout. Only the query for reduced motion matches.
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query.includes('reduced-motion'), addListener: () => undefined }),
  );
  vi.stubGlobal('ResizeObserver', class { observe() {} disconnect() {} }); // prettier-ignore
  for (const [settings, untouched] of untouchedSettings) {
    for (const key of Object.keys(settings)) Reflect.deleteProperty(settings, key);
    Object.assign(settings, untouched);
  }
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  sessionStorage.clear();
});
