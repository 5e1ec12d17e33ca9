import { CoreEnvironment } from '../settings/core-environment';

export const brand = () => CoreEnvironment.vendorName ?? '';

interface Table {
  [name: string]: string | Table;
}

/**
 * The texts of the first pages, in English, the only language. `page-translations.ts` adds those of other pages. A text
 * that calls `brand()` is a getter, because the settings are read later than this table.
 */
export const DefaultTranslations: Table = {
  Alert_Action: {
    delete_fav_alert: {
      title: 'Are you sure?',
      description: 'Deleting this item will permanently remove it from your favorites list.',
    },
    forced_update: {
      title: 'APP UPDATE REQUIRED',
      description:
        'This version of the app is out of date and your experience may be limited. Please update to the latest version for the best experience.',
      buttonLabel: 'Update Now',
    },
    optional_update: {
      title: 'APP UPDATE AVAILABLE',
      description:
        'This version of the app is out of date and your experience may be limited. Please update to the latest version for the best experience.',
      buttonLabel: 'Update Now',
    },
    Logout: {
      title: 'Confirm',
      description: 'Are you sure you want to log out?',
      buttonLabel: 'Yes',
      closeButton: 'No',
    },
    open_external_site: {
      title: 'External Site',
      description: 'You are opening an external site',
      buttonLabel: 'Ok',
      closeButton: 'Cancel',
    },
    update_fav_location_single_location: 'Do you want to update your favorite store to {{location}}?',
  },
  Common: {
    Empty_State: {
      fav_locations: {
        header: 'No Favorite Locations',
        header2: 'No Favorites Saved',
        message:
          "You don't have any favorite locations yet. Click the heart icon on your nearby locations to favorite and quickly reorder from them.",
        noAuth: 'Login to quickly reorder from your recent/favorite restaurants.',
      },
      recent_locations: {
        header: 'No Recent Locations',
        message:
          "You haven't ordered yet. Order and come back here to see your recent locations and quick re-ordering options.",
        noAuth: 'Login to quickly reorder from your recent/favorite restaurants.',
      },
      no_restaurants: {
        header: 'No Restaurants Available',
        message: 'Pick up is not available for your location.',
      },
      delivery_not_available: {
        header: 'Delivery Not Available For This Address',
        message: 'Please try a new address or switch to ',
      },
      delivery_invalid_address: {
        header: 'Invalid Address!',
        message: 'Please provide your full address including street name, city and zip.',
      },
    },
    Greeting: {
      morning: 'Good morning',
      afternoon: 'Good afternoon',
      evening: 'Good evening',
    },
    Labels: {
      loading_message: 'Loading animation is shown, please wait while the app is loading',
      adds: 'adds',
      Add: 'Add',
      Alert: 'Alert',
      browse_the_menu: 'Browse the Menu',
      carryout_from: 'Carryout from',
      changed_my_mind: 'Never mind, I changed my mind',
      choose_up_to: 'Choose Up to',
      currencySymbol: '$',
      Cancel: 'Cancel',
      Choose: 'Choose',
      Confirm: 'Confirm',
      Continue: 'Continue',
      Customize: 'Customize',
      delivery_from: 'Delivery from',
      Delivery: 'Delivery',
      delivery_details: {
        header: 'Where do you want your order delivered?',
        message: 'Enter your street address, including state and zip code, to start your delivery order',
        instructions:
          'Building, Suite or Apartment details and delivery instructions (cross street, buzzer#, etc) can be added at checkout.',
      },
      DineIn: 'Dine-In',
      Error: 'Error',
      Favorites: 'Favorites',
      zingline: 'Unwrap something warm',
      heads_up: 'Heads Up',
      Include: 'Include',
      load_more: 'Load More',
      Nearby: 'Nearby',
      Okay: 'Okay',
      Order: 'Order',
      order_delivery: 'Order Delivery',
      Optional: 'Optional',
      pick_up: 'Pick Up',
      place_future_day_order: 'Place future day order',
      Product: {
        add_more_items: 'Add More Items',
        add_to_order: 'Add to Order',
        add_to_cart: 'Add to Bag',
        edit: 'Edit',
        item_unavailable: 'Unavailable',
        seasonal_item: 'Seasonal Item',
        suggestions: 'You might also like:',
        update_item: 'Update Item',
        cals: 'cals',
      },
      removes: 'removes',
      Recents: 'Recents',
      Remove: 'Remove',
      Required: 'Required',
      restaurant_closed: 'This restaurant is currently closed or not accepting digital orders.',
      saved_addresses: 'Saved Addresses',
      Save: 'Save',
      Start_Order: 'Start Order',
      get the_following_items_were_removed_transfer_msg() {
        return `Based on the current availability at ${brand()}, the following items were removed from your basket: {{removed}}`;
      },
      the_following_updates_have_been_made: 'The following updates have been made:',
      unavailable: 'Unavailable',
      who_is_this_for: 'Who is this for',
      Back: 'Back',
      select_side_or_half_and_half: 'Choose one, or go half and half',
    },
  },
  Error: {
    item_not_added_current_availability:
      'Based on the current availability at {{selectedLocation}} , the following items were removed from your basket: ',
    item_unavailable: {
      title: 'Item(s) are unavailable',
      mobile_desc:
        'Sorry the following item(s) are now unavailable and have been removed from your basket {{ invalids }}',
    },
    location_request_timed_out: 'The request to get your location timed out.',
    location_info_unavailable: 'Location information is unavailable.',
    location_is_closed_you_can_browse_menu:
      "This location is currently closed, while you can browse the menu and place an order for another day you'll be unable to place an order for today.",
    password: {
      password_must_include: 'Password must include',
      password_requirements: 'at least one uppercase letter and at least one number',
    },
    something_wrong: "Sorry, Something's Wrong",
    something_wrong_transferring_basket: 'Something went wrong transferring your order, please try again.',
    get to_find_nearest_location() {
      return `Please "Enable" your location services with precise location turned on to find a ${brand()} near you.`;
    },
    unable_to_find_product: 'We could not find the product you were looking for.',
    unknown_error: 'An unknown error occurred.',
  },
  Location: {
    mapleys_seo_desc: 'Order burgers, plates, bowls and shakes, made fresh and wrapped warm.',
    bexwood_seo_desc: 'Order the menu of your local Bexwood for pick up or delivery.',
    menu_disclaimer_breakfast: 'Some items served until 10:30am.',
    menu_disclaimer_allday: '',
    user_location_unavailable: 'Cannot Find Your Location',
    favorite_location: 'Favorite Location',
    get enable_location_services() {
      return `This app collects background location data even when the app is closed or not in use to help support your experience including enabling us to always find your closest ${brand()} and begin preparing your order so it is fresh when you arrive. Approve below by sharing your precise location.`;
    },
    enable_services_cta: {
      precise: 'Share Precise Location',
    },
  },
  Order: {
    continue_ordering: 'Continue Ordering',
    handoff_options: {
      pickup: 'Pick up',
      curbside: 'Curbside',
      drive_thru: 'Drive-Thru',
      delivery: 'Delivery',
      takeout: 'Takeout',
      pick_type: 'Choose Pick Up Type',
      '3rd_party': '3rd Party Delivery',
    },
    switch_to_delivery: 'Switch to Delivery',
  },
  NotFound: {
    message: "Can't find what you are looking for?",
    cta_text: 'Start Order',
  },
  Footer: {
    copyright: 'All rights reserved.',
  },
  Loyalty: {
    Select_Item_Page: {
      headline_message: 'Item added!',
      breadcrumb: 'Back to Bag',
      select_item: 'Select Item',
      select_first_item: 'Select First Item',
      select_second_item: 'Select Second Item',
      apply_offer: 'Apply Offer',
    },
  },
};

/**
 * Adds texts to the built-in table. The translation service uses this table itself, so the texts are available at once.
 */
export function addTexts(texts: Table, table = DefaultTranslations): void {
  for (const [name, property] of Object.entries(Object.getOwnPropertyDescriptors(texts))) {
    const group = Object.getOwnPropertyDescriptor(table, name)?.value;
    if (typeof group === 'object') addTexts(property.value, group);
    else Object.defineProperty(table, name, property);
  }
}
