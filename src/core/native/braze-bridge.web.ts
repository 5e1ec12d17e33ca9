/*
 * Answers the bridge's calls in a browser, where each method logs its argument and resolves
 * without doing more. The adapter imports this module on demand; the import back is type-only, so
 * no cycle exists at run time.
 */
import { Logger } from '../util/logger.service';
import type { BrazeBridgePlugin } from './braze-bridge.adapter';

/** Replaces the native code in a browser: only logs each call. */
export class BrazeBridgeWeb implements BrazeBridgePlugin {
  private readonly logger = new Logger('BrazeBridge');

  async echo<T>(value: T): Promise<T> {
    this.logger.log('ECHO', value);
    return value;
  }

  async initIt(options: object): Promise<{ results: object[] }> {
    this.logger.log('web initIt', options);
    return { results: [{}] };
  }

  async sendJSON(message: { key: string; value: string }): Promise<{ value: string }> {
    this.logger.log('web sendJSON', message);
    return { value: 'not implemented on web' };
  }
}
