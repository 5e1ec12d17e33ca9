import { OrderCustomField } from './custom-field.model';

/** Whether a field of the basket asks about the car that waits outside. */
export function isCurbsideField({ scope }: OrderCustomField): boolean {
  return !!scope?.includes('curbside');
}

/** Whether the restaurant must still be told. A field for "Other" only accompanies a list and may stay empty. */
export function isMissingDetail(field: OrderCustomField): boolean {
  return !field.value && field.isrequired && isCurbsideField(field) && !field.label?.toLowerCase().includes('other');
}
