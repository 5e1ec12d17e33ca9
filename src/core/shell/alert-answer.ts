import { AlertModalConfig } from '../models/alert-modal-config.model';
import { Logger } from '../util/logger.service';

const logger = new Logger('Alerts');

/** Calls the alert's callback. If it throws, this is only logged. */
export function callCallback({ callback }: AlertModalConfig, confirmed: boolean): void {
  try {
    callback?.(confirmed);
  } catch (failure) {
    logger.error('The owner of an alert failed', failure);
  }
}
