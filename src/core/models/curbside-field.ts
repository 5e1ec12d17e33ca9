import { OrderCustomField } from './custom-field.model';

/** Whether a field of the basket asks for details of the guest's car. */
export function isCurbsideField({ scope }: OrderCustomField): boolean {
  return !!scope?.includes('curbside');
}

/** Whether a required car detail is missing. A field for "Other" only supplements a list, so it may be empty. */
export function isMissingDetail(field: OrderCustomField): boolean {
  return !field.value && field.isrequired && isCurbsideField(field) && !field.label?.toLowerCase().includes('other');
}
