/** The URL of the finder's delivery tab. */
export const DELIVERY_SEARCH = '/order/action/delivery';

/** Another URL of the finder's delivery tab, for the menu and the hand-off dialog. */
export const DELIVERY_SEARCH_FROM_MENU = '/order/actions/delivery';
