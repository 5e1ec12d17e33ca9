import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { facadeWith, member } from '../../core/facade/facade-fixture';
import { AppStateActionType } from '../../core/state/app-state';
import { AppStateSelectors } from '../../core/state/app-state-selectors.service';
import { ActionName } from '../../core/state/dispatcher';
import { changeSettings } from '../settings/environment';
import { profilePrompts } from './profile-prompts';

const now = Date.parse('2026-06-15T12:00:00Z');
const yesterday = String(now - 86_400_000);
const tomorrow = String(now + 86_400_000);
const accepted = { termsAcceptDate: '2026-01-01T00:00:00Z' };
const complete = { zipCode: '45402', phone: '9375550100' };

function asked(
  type: ActionName,
  record: unknown,
  termsDate: string | null = '',
  settings = {},
  cognitoUser?: object,
): string[] {
  vi.useFakeTimers({ now });
  const { dispatch } = facadeWith({}, settings);
  changeSettings(settings);
  if (cognitoUser) dispatch(AppStateActionType.COGNITO_USER, cognitoUser);
  const modes: string[] = [];
  const termsDates = new Subject<string>();
  profilePrompts(TestBed.inject(AppStateSelectors), termsDates).subscribe((mode) => modes.push(mode));
  dispatch(type, record);
  // Without remote configuration, there is no date.
  if (termsDate !== null) termsDates.next(termsDate);
  return modes;
}

test.each([
  [{}, '', ['ZIPCODE']],
  [{ phone: '9375550100' }, '', []],
  [{ zipCode: '45402' }, '', ['PHONE NUMBER']],
  [{ ...complete, ...accepted }, '', []],
  [{ ...complete, ...accepted }, yesterday, ['TERMS']],
  [{ ...complete, ...accepted }, tomorrow, []],
  [{ ...complete, termsAcceptDate: '2026-06-15T00:00:00Z' }, yesterday, []],
  [complete, '', ['TERMS']],
  [{}, null, []],
  [complete, null, []],
])('a member with %j and terms of %s is asked for %j', (profile, termsDate, modes) => {
  expect(asked(AppStateActionType.AUTHENTICATE, member(profile), termsDate)).toEqual(modes);
});

test('also asks for the code if the state has the record of another member', () => {
  const ann = member({ zipCode: '45402' });
  const settings = { supportsAPIv5: true };
  expect(asked(AppStateActionType.PENDING_ACCOUNT_CONFIRMATION, { userId: '1' }, null, settings, ann)).toEqual([
    'CODE_CONFIRMATION',
  ]);
});

test('with the older sign-in, asks for the code, but not for terms without a date', () => {
  const older = { supportsAPIv5: false };
  expect(asked(AppStateActionType.PENDING_ACCOUNT_CONFIRMATION, { sub: '1' }, '', older)).toEqual([
    'CODE_CONFIRMATION',
  ]);
  TestBed.resetTestingModule();
  const user = { zipcode: '45402', phone_number: '9375550100' };
  expect(asked(AppStateActionType.COGNITO_USER, user, yesterday, older)).toEqual([]);
});
