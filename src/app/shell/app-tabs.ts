import { GenericTrackingEvent } from '../../core/state/event.models';
import { Environment } from '../settings/environment';

/** An item of the tab bar. The path "open-nav" isn't a URL: it opens the menu drawer. */
export interface AppTab {
  id: string;
  /** The label. */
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
/** For members of the rewards program, with and without their code for the till. */
export const MEMBER_TABS = [HOME, MY_CODE, ORDER, REWARDS, ACCOUNT];
export const MEMBER_TABS_WITHOUT_CODE = [HOME, { ...ORDER, path: '/' }, REWARDS, ACCOUNT];

/**
 * Returns the tab of a page, if any. Only the first two segments count, because the others may contain names that
 * restaurants choose.
 */
export function tabOfAddress(address: string): string | undefined {
  const [first, second] = address.split(/[?#]/)[0].split('/').filter(Boolean);
  if (first === 'rewards') return second === 'check-in-store' ? 'my-code' : 'rewards';
  if (first === 'account') return 'account';
  if (first === 'order' && second === 'recent') return 'home';
  if (first === 'order' && (!second || second === 'my-bag' || second === 'checkout')) return 'order';
  return !first || first.startsWith('location') ? 'order' : undefined;
}

/** Returns the analytics event for a tap. */
export function tabEvent({ display, path }: AppTab): Partial<GenericTrackingEvent> {
  const address = `${Environment.cognitoRedirectUri}${path.startsWith('/') ? '' : '/'}${path}`;
  const params = { nav_type: 'mobile-footer-nav', link_text: display, link_url: address };
  return { event_name: 'nav_click', params };
}

function tab(id: string, display: string, path: string): AppTab {
  return { id, display, path, icon: `${id}-unselected`, iconActive: `${id}-active` };
}
