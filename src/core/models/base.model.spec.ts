import { Discount } from './charge.model';
import { ContactOptions } from './contact.model';
import { CognitoUser } from './credential.model';
import { DeliveryAddress } from './delivery.model';
import { ProductAddRule, ProductAddRuleChoice } from './metadata.model';

test('a model takes every key that was sent, empty ones too, but none that the data wants ignored', () => {
  const sent = { amount: null, code: 'A' };
  expect(new Discount(sent)).toMatchObject({ amount: null, type: null, code: 'A' });
  const withoutId = { id: 5, city: 'Dayton', ignore: ['id'] };
  const address = new DeliveryAddress(withoutId);
  expect(address).toMatchObject({ id: 0, city: 'Dayton', isdefault: true });
  expect(address).not.toHaveProperty('ignore');
});

test('nested records become models without a change to the record that was given', () => {
  const record = Object.freeze({ chainproductid: 1, choices: [{ chainchoiceid: 2 }] });
  expect(new ProductAddRule(record).choices![0]).toBeInstanceOf(ProductAddRuleChoice);
  expect(record.choices[0]).not.toBeInstanceOf(ProductAddRuleChoice);
});

test('contact options arrive as texts, and truth values stay what they are', () => {
  const options = new ContactOptions({ emailreceipts: 'true', optin: 'false' } as object);
  expect(options).toMatchObject({ emailreceipts: true, optin: false });
  expect(new ContactOptions(options)).toEqual(options);
  expect(new ContactOptions({ optin: true }).optin).toBe(true);
});

test('a Cognito user loses the marks of the user pool', () => {
  const user = new CognitoUser({ 'custom:zipcode': '45402', 'custom:optin': 'true', email: 'ada@example.com' });
  expect({ ...user }).toEqual({ zipcode: '45402', optin: true, email: 'ada@example.com' });
});
