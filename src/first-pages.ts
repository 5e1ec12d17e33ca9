// Small modules that the first pages share with others. They are imported here so that they come with the app's start.
// Otherwise the build creates a file for each, and on a first visit so many requests take longer than these few
// kilobytes. `npm run bench` counts the files that the finder loads: if a change adds some, import the new shared
// modules here.
import './app/shared/child-routes';
import './app/shared/close-button.component';
import './app/shared/close-on-back';
import './app/shared/custom-native-shell.service';
import './app/shared/food-tile.component';
import './app/shared/heart.component';
import './app/shared/keep-focus.directive';
import './app/shared/notice.component';
import './app/shared/price-and-calories';
import './app/shared/pull-down.component';
import './core/facade/member-lists';
import './core/facade/menu-link';
import './core/handoff/delivery-search';
import './core/handoff/order-slots';
import './core/handoff/shared-component.service';
import './core/handoff/timing.service';
import './core/i18n/handoff-names';
import './core/locations/validate-locations-list.pipe';
import './core/models/address-line';
import './core/native/braze-bridge.adapter';
import './core/shell/location.service';
import './core/shell/page-visit';
import './core/shell/restaurant-heart';
import './core/shell/site-opener';
import './core/shell/slides.adapter';
import './core/shell/stay-check';
