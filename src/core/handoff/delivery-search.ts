/** The URL of the finder's delivery tab. */
export const DELIVERY_SEARCH = '/order/action/delivery';

/** Another URL of the same tab. The menu and the hand-off dialog use it. */
export const DELIVERY_SEARCH_FROM_MENU = '/order/actions/delivery';
