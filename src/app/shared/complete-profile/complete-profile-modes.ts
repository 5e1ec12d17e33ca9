/** What the complete-profile dialog can ask for. */
export enum CompleteProfileModes {
  CODE_CONFIRMATION = 'CODE_CONFIRMATION',
  ZIPCODE = 'ZIPCODE',
  PHONE_NUMBER = 'PHONE NUMBER',
  TERMS = 'TERMS',
}
