import type { CheckoutForm } from '../../../core/checkout/checkout-page-frame.base';
import { Texts } from '../../../core/i18n/texts';

export interface ContactField {
  control: keyof CheckoutForm['controls'] & ('firstName' | 'lastName' | 'email' | 'phone');
  label: string;
  ariaLabel: string;
  name: string;
  /** Not set for the phone number, whose field sets `inputmode` itself. */
  inputmode?: 'text' | 'email';
  autocomplete?: string;
  /** Messages by validation error. */
  errors: Record<string, string>;
}

/** The fields for the guest's contact data, in their order on the page. */
export const contactFields = (text: Texts): ContactField[] => [
  {
    control: 'firstName',
    label: 'First Name*',
    ariaLabel: 'First name',
    name: 'first-name',
    inputmode: 'text',
    autocomplete: 'given-name',
    errors: {
      required: 'First name is required.',
      maxlength: 'First name must be no more than 30 characters.',
      invalidChar: text('Error.other_forms.invalid_character'),
    },
  },
  {
    control: 'lastName',
    label: 'Last Name*',
    ariaLabel: 'Last name',
    name: 'last-name',
    inputmode: 'text',
    autocomplete: 'family-name',
    errors: {
      required: 'Last name is required.',
      maxlength: 'Last name must be no more than 30 characters.',
      invalidChar: text('Error.other_forms.invalid_character'),
    },
  },
  {
    control: 'email',
    label: 'Email*',
    ariaLabel: 'Email',
    name: 'email',
    inputmode: 'email',
    autocomplete: 'email',
    errors: {
      required: text('Error.required_input.email_required'),
      emailDomain: text('Error.other_forms.invalid_domain'),
      maxlength: text('Error.email.email_max_length'),
      invalidChar: text('Error.other_forms.invalid_character_or_space'),
    },
  },
  {
    control: 'phone',
    label: 'Mobile Phone*',
    ariaLabel: 'Mobile Phone',
    name: 'phone',
    errors: {
      required: 'Mobile Phone is required.',
      minlength: 'Mobile Phone must be 10 numbers.',
      maxlength: 'Mobile Phone must be no more than 10 numbers.',
    },
  },
];
