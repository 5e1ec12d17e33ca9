import { GenericTrackingEvent } from '../../core/state/event.models';
import { Environment } from '../settings/environment';

/** One item of the tab bar. The path "open-nav" is no address: it opens the menu drawer. */
export interface AppTab {
  id: string;
  /** What stands below the icon. */
  display: string;
  icon: string;
  iconActive: string;
  path: string;
}

const HOME = tab('home', 'Home', '/order/recent');
const MY_CODE = { ...tab('my-code', 'My Code', 'rewards/check-in-store'), iconActive: 'my-code-selected' };
const ORDER = tab('order', 'Order', '/location');
const REWARDS = tab('rewards', 'Rewards', 'rewards');
const ACCOUNT = tab('account', 'Account', 'open-nav');

export const GUEST_TABS = [HOME, ORDER, ACCOUNT];
/** For members of the rewards program, with and without the code that the till scans. */
export const MEMBER_TABS = [HOME, MY_CODE, ORDER, REWARDS, ACCOUNT];
export const MEMBER_TABS_WITHOUT_CODE = [HOME, { ...ORDER, path: '/' }, REWARDS, ACCOUNT];

/** The tab to which a page belongs, if any. Restaurants choose their own parts of an address, so only the first two count. */
export function tabOfAddress(address: string): string | undefined {
  const [first, second] = address.split(/[?#]/)[0].split('/').filter(Boolean);
  if (first === 'rewards') return second === 'check-in-store' ? 'my-code' : 'rewards';
  if (first === 'account') return 'account';
  if (first === 'order' && second === 'recent') return 'home';
  if (first === 'order' && (!second || second === 'my-bag' || second === 'checkout')) return 'order';
  return !first || first.startsWith('location') ? 'order' : undefined;
}

/** What a tap tells the analytics providers. */
export function tabEvent({ display, path }: AppTab): Partial<GenericTrackingEvent> {
  const address = `${Environment.cognitoRedirectUri}${path.startsWith('/') ? '' : '/'}${path}`;
  const params = { nav_type: 'mobile-footer-nav', link_text: display, link_url: address };
  return { event_name: 'nav_click', params };
}

function tab(id: string, display: string, path: string): AppTab {
  return { id, display, path, icon: `${id}-unselected`, iconActive: `${id}-active` };
}
