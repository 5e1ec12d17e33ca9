import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Logger } from '../util/logger.service';

const logger = new Logger('Alerts');

/** An owner that fails over the answer has still had it: the caller must not take the alert for one that never showed. */
export function giveAnswer({ callback }: AlertModalConfig, confirmed: boolean): void {
  try {
    callback?.(confirmed);
  } catch (failure) {
    logger.error('The owner of an alert failed', failure);
  }
}
