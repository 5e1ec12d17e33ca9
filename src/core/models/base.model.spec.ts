import { BillingScheme } from './billing.model';
import { Discount } from './charge.model';
import { ContactOptions } from './contact.model';
import { CognitoUser } from './credential.model';
import { DeliveryAddress } from './delivery.model';
import { ProductAddRule, ProductAddRuleChoice } from './metadata.model';

test('a model copies every key, also of empty values, except those in `ignore`', () => {
  const sent = { amount: null, code: 'A' };
  expect(new Discount(sent)).toMatchObject({ amount: null, type: null, code: 'A' });
  const withoutId = { id: 5, city: 'Dayton', ignore: ['id'] };
  const address = new DeliveryAddress(withoutId);
  expect(address).toMatchObject({ id: 0, city: 'Dayton', isdefault: true });
  expect(address).not.toHaveProperty('ignore');
});

test('a list stays a list if the platform sends `null`', () => {
  const { accounts, fields } = new BillingScheme({ accounts: null, fields: undefined });
  expect([accounts, fields]).toEqual([[], []]);
});

test('nested records become models, and the given record stays unchanged', () => {
  const record = Object.freeze({ chainproductid: 1, choices: [{ chainchoiceid: 2 }] });
  expect(new ProductAddRule(record).choices![0]).toBeInstanceOf(ProductAddRuleChoice);
  expect(record.choices[0]).not.toBeInstanceOf(ProductAddRuleChoice);
});

test('contact options are converted from texts, and booleans stay unchanged', () => {
  const options = new ContactOptions({ emailreceipts: 'true', optin: 'false' } as object);
  expect(options).toMatchObject({ emailreceipts: true, optin: false });
  expect(new ContactOptions(options)).toEqual(options);
  expect(new ContactOptions({ optin: true }).optin).toBe(true);
});

test('a Cognito user has no "custom:" prefixes', () => {
  const user = new CognitoUser({ 'custom:zipcode': '45402', 'custom:optin': 'true', email: 'ada@example.com' });
  expect({ ...user }).toEqual({ zipcode: '45402', optin: true, email: 'ada@example.com' });
});
