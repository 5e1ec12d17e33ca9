import type { CheckoutForm } from '../../../core/checkout/checkout-page-frame.base';

export interface ContactField {
  control: keyof CheckoutForm['controls'] & ('firstName' | 'lastName' | 'email' | 'phone');
  label: string;
  /** As a screen reader says it. */
  ariaLabel: string;
  name: string;
  inputmode: 'text' | 'email' | 'tel';
  autocomplete: string;
  /** What each broken rule says: a text, or the key of one. */
  errors: [rule: string, text: string][];
}

const INVALID_CHARACTER = 'Error.other_forms.invalid_character';

/** The fields about the guest, in the order of the screen. */
export const CONTACT_FIELDS: ContactField[] = [
  {
    control: 'firstName',
    label: 'First Name*',
    ariaLabel: 'First name',
    name: 'first-name',
    inputmode: 'text',
    autocomplete: 'given-name',
    errors: [
      ['required', 'First name is required.'],
      ['maxlength', 'First name must be no more than 30 characters.'],
      ['invalidChar', INVALID_CHARACTER],
    ],
  },
  {
    control: 'lastName',
    label: 'Last Name*',
    ariaLabel: 'Last name',
    name: 'last-name',
    inputmode: 'text',
    autocomplete: 'family-name',
    errors: [
      ['required', 'Last name is required.'],
      ['maxlength', 'Last name must be no more than 30 characters.'],
      ['invalidChar', INVALID_CHARACTER],
    ],
  },
  {
    control: 'email',
    label: 'Email*',
    ariaLabel: 'Email',
    name: 'email',
    inputmode: 'email',
    autocomplete: 'email',
    errors: [
      ['pattern', 'Error.email.email_invalid'],
      ['required', 'Error.required_input.email_required'],
      ['emailDomain', 'Error.other_forms.invalid_domain'],
      ['maxlength', 'Error.email.email_max_length'],
      ['invalidChar', 'Error.other_forms.invalid_character_or_space'],
    ],
  },
  {
    control: 'phone',
    label: 'Mobile Phone*',
    ariaLabel: 'Mobile Phone',
    name: 'phone',
    inputmode: 'tel',
    autocomplete: 'tel-national',
    errors: [
      ['required', 'Mobile Phone is required.'],
      ['minlength', 'Mobile Phone must be 10 numbers.'],
      ['maxlength', 'Mobile Phone must be no more than 10 numbers.'],
    ],
  },
];
