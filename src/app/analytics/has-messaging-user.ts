import { Environment } from '../settings/environment';

/** Whether the storage of the messaging service has a member, read without the service's large code. */
export function hasMessagingUser(): boolean {
  return !!localStorage.getItem(`ab.storage.userId.${Environment.brazeWebApiKey}`);
}
