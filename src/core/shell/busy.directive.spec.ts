/*
 * Checks the busy directive on a section and a button that share one signal, so each step tests
 * the section's overlay and the button's `aria-busy` together. Promises are bound one after the
 * other and settled by hand, and the busy state is read again after each step.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { UtilService } from '../util/util.service';
import { Busy, BusyDirective } from './busy.directive';

@Component({
  template: `<section [busy]="busy()"></section>
    <button type="button" [busy]="busy()">Add</button>`,
  imports: [BusyDirective],
})
class PageComponent {
  readonly busy = signal<Busy | Busy[]>(null);
}

test('covers the element until all promises have resolved or rejected', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(PageComponent);
  const isBusy = async () => {
    await fixture.whenStable();
    const veils = fixture.nativeElement.querySelectorAll('section > default-busy');
    expect(veils.length === 1).toBe(fixture.nativeElement.querySelector('button').ariaBusy === 'true');
    return veils.length === 1;
  };
  const [first, second] = [1, 2].map(() => TestBed.inject(UtilService).fakePromise());

  expect(await isBusy()).toBe(false);
  fixture.componentInstance.busy.set(first);
  expect(await isBusy()).toBe(true);
  // The first promise is no longer bound but still pending. So 2 are counted here, 1 after the
  // second rejects, and 0 after the first resolves.
  fixture.componentInstance.busy.set([second, null]);
  expect(await isBusy()).toBe(true);
  second.reject(new Error('refused'));
  expect(await isBusy()).toBe(true);
  first.resolve(null);
  expect(await isBusy()).toBe(false);
});
