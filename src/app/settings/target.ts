import { Settings } from '../../core/settings/settings';

/** A deployment changes nothing. The builds `web`, `phone` and `kiosk` put a file of their own in this one's place. */
export const TARGET: Settings = {};
