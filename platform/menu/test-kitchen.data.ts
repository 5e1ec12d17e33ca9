/** The failures that a product of the Test Kitchen causes. */
export interface ProductFaults {
  /** validating and submitting the basket is refused */
  refused?: { num: number; message?: string };
  /** the refusal ends when the basket's time changes */
  untilOtherTime?: boolean;
  /** adding returns this message in `errors` */
  notAdded?: string;
  /** the request to add the product fails */
  addingFails?: boolean;
  /** can't be changed or removed */
  stays?: boolean;
  /** milliseconds of delay for each request that contains the product's id */
  slow?: number;
  noOptions?: boolean;
  /** a transfer fails with this message */
  notMoved?: string;
  /** wanted times after this one are refused */
  soldUntil?: string;
  noRelease?: boolean;
  noArrival?: boolean;
  noCancel?: boolean;
  /** available in the menu, but sold out for a reorder */
  goneOnceOrdered?: boolean;
}

const NUMBERS = [
  200, 201, 202, 203, 205, 206, 208, 209, 210, 211, 212, 213, 216, 217, 218, 219, 220, 221, 222, 223, 224, 225, 860,
];

export const TEST_KITCHEN: Record<string, ProductFaults> = {
  ...Object.fromEntries(
    NUMBERS.map((num) => [`Error ${num}`, { refused: { num }, untilOtherTime: num === 206 || num === 210 }]),
  ),
  'Short Delivery': { refused: { num: 200, message: 'Only orders above $10.00 can be delivered.' } },
  'Stale Reward': { refused: { num: 216, message: 'The applied reward is not valid for this basket.' } },
  'Web Link': { refused: { num: 202, message: 'Please read https://example.com/help before you order.' } },
  'Line Error': { notAdded: 'Line Error is sold out.' },
  'Flat Error': { addingFails: true },
  'Stubborn Item': { stays: true },
  'Slow Item': { slow: 8000 },
  'No Options': { noOptions: true },
  Homebody: { notMoved: 'Homebody is currently unavailable.' },
  'Needs a Choice': { notMoved: 'Please make a selection for Needs a Choice.' },
  'Morning Only': { soldUntil: '10:30' },
  'No Release': { noRelease: true },
  'No Arrival': { noArrival: true },
  'No Cancel': { noCancel: true },
  'Gone Tomorrow': { goneOnceOrdered: true },
};
