import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Answers, facadeWith, member, offline } from '../facade/facade-fixture';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { Settings } from '../settings/settings';
import { CognitoAccountSettingsBase } from './cognito-account-settings.base';

@Component({ template: '' })
class Page extends CognitoAccountSettingsBase {}

const ann = { userguid: 'm-1', firstname: 'Ann', lastname: 'Lee', phone: '9375550100', zipCode: '45402' };

async function open(answers: Answers = {}, settings: Settings = {}) {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const updates: object[] = [];
  const updateUser = (profile: object) => {
    updates.push(JSON.parse(JSON.stringify(profile)));
    return member(ann);
  };
  const facade = facadeWith({ getUser: () => member({ emailOptIn: true }), updateUser, ...answers }, settings);
  facade.dispatch('AUTHENTICATE', member(ann));
  const fixture = TestBed.createComponent(Page);
  await fixture.whenStable();
  return { ...facade, page: fixture.componentInstance, updates, settle: () => fixture.whenStable() };
}

test('input remains when the session is renewed, but not after the sign-out', async () => {
  const { page, dispatch } = await open();
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  page.settingsForm.patchValue({ firstname: 'Anna' });
  dispatch('AUTHENTICATE', member({ ...ann, phone: '9375550199' }));
  expect(page.settingsForm.value).toMatchObject({ firstname: 'Anna', contactdetails: '(937) 555 0199' });
  dispatch('SESSION_ENDED', undefined);
  expect(page.settingsForm.value).toMatchObject({ firstname: '', contactdetails: '' });
  expect(page.contactOptionsForm()).toBeNull();
  expect(goTo).toHaveBeenCalledWith('/');
});

test('a save sends only changes, and no preferences that could not be loaded', async () => {
  const { page, updates } = await open({ getUser: offline() });
  expect([page.contactOptionsForm(), page.optionsLoad.hasFailed()]).toEqual([null, true]);
  page.settingsForm.patchValue({ firstname: 'Anna' });
  await page.submit();
  expect(updates).toEqual([{ firstName: 'Anna' }]);
});

test.each([{ contactdetails: '(937)' }, { firstname: 'Kai <3' }])(
  'a checkbox is reset while %o is entered',
  async (wrong) => {
    const { page, updates } = await open();
    const options = page.contactOptionsForm()!;
    page.settingsForm.patchValue(wrong);
    options.patchValue({ optin: false });
    await page.submitContactOptions();
    expect([options.value.optin, updates]).toEqual([true, []]);
  },
);

test('checkboxes ticked at the same time are saved one after the other, and the last tick of each wins', async () => {
  const answers: (() => void)[] = [];
  const updates: object[] = [];
  const updateUser = (profile: object) => {
    updates.push(JSON.parse(JSON.stringify(profile)));
    return new Promise((resolve) => answers.push(() => resolve(member(ann))));
  };
  const { page, settle } = await open({ updateUser });
  const options = page.contactOptionsForm()!;
  const tick = (change: Parameters<typeof options.patchValue>[0]) => {
    options.patchValue(change);
    return page.submitContactOptions();
  };
  const saves = [tick({ marketingsms: true })];
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  saves.push(tick({ optin: false }), tick({ marketingsms: false }));
  await settle();
  expect(answers).toHaveLength(1);
  answers[0]();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]();
  await Promise.all(saves);
  const sms = (isWanted: boolean) => ({ smsOptIn: isWanted, marketingSms: isWanted });
  expect(updates).toEqual([sms(true), { emailOptIn: false, ...sms(false) }]);
  expect(options.getRawValue()).toMatchObject({ optin: false, marketingsms: false });
});

test('the older account system receives all fields', async () => {
  const cognitoUser = { zipcode: '45402', phone_number: '9375550100', birthdate: '05/17/1904', optin: true };
  const { page, updates, dispatch } = await open({ getUser: cognitoUser }, { supportsAPIv5: false });
  dispatch('COGNITO_USER', cognitoUser);
  page.contactOptionsForm()!.patchValue({ marketingsms: true });
  await page.submitContactOptions();
  const whole = { firstname: 'Ann', contactnumber: '9375550100', zip: '45402', birthday: '05/17/1904' };
  expect(updates).toEqual([expect.objectContaining({ ...whole, optin: true, marketingsms: true })]);
});

test('a duplicate address is deleted once, but not the same street in another city', async () => {
  const deleted: number[] = [];
  const deleteDeliveryAddress = (_: object, { id }: UserDeliveryAddress) => void deleted.push(id);
  const { page, dispatch } = await open({ deleteDeliveryAddress }, { autoDeleteDuplicateAddresses: true });
  const address = (id: number, city = 'Dayton') => new UserDeliveryAddress({ id, city, streetaddress: '12 Oak Ave' });
  const list = [address(1), address(2), address(3, 'Columbus')];
  dispatch('USER_ADDRESSES', list);
  dispatch('USER_ADDRESSES', [...list]);
  expect(page.addresses()?.map(({ id }) => id)).toEqual([1, 3]);
  await vi.waitFor(() => expect(deleted).toEqual([2]));
});
