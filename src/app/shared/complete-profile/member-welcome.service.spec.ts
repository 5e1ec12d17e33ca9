/*
 * Checks which button the sign-up alert offers and which page opens after a tap on it. Each row
 * changes a few values of a common starting point, a member on an account page without a
 * restaurant.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { facadeWith, member, restaurant } from '../../../core/facade/facade-fixture';
import { WayBack } from '../../../core/shell/way-back.service';
import { AppStateActionType as Type } from '../../../core/state/app-state';
import { MemberWelcome } from './member-welcome.service';

const AT_ACCOUNT = {
  page: '/account/signup',
  last: '/rewards',
  location: null as object | null,
  zips: null as string[] | null,
};
const HERE = { location: restaurant(101) };

// From `/order/recent` the next page is `/`, although `/rewards` is remembered, because that
// address counts only on account pages. The last two rows stay where they are.
test.each([
  ['Start Order', {}, {}, '/rewards'],
  ['Start Order', { last: '/' }, {}, '/'],
  ['Start Order', { page: '/order/recent' }, {}, '/'],
  ['Continue Order', HERE, {}, '/order/my-bag'],
  ['Continue Order', { ...HERE, zips: ['10001'] }, {}, '/order/my-bag'],
  ['Continue Order', HERE, { isSSOSignUp: true }, '/account/signup'],
  ['Continue Order', HERE, { isMigrated: true }, '/account/signup'],
])('shows "%s" with %o and %o, then opens %s', async (button, from, wishes, next) => {
  const { page, last, location, zips } = { ...AT_ACCOUNT, ...from };
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
  const { dispatch, alerts, answer } = facadeWith();
  const router = TestBed.inject(Router);
  TestBed.inject(WayBack).remember(last);
  await router.navigateByUrl(page);
  dispatch(Type.AUTHENTICATE, member({ zipCode: '45402' }));
  dispatch(Type.SET_LOCATION, location);
  dispatch('QUALIFYING_LOYALTY_ZIPCODES', zips);

  // Not awaited yet, because the promise settles only after the alert is answered below.
  const shown = TestBed.inject(MemberWelcome).showSignUpSuccessModal(wishes);
  expect(alerts()[0].button).toBe(button);
  answer(true);
  await shown;
  expect(router.url).toBe(next);
});
