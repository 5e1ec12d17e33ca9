import { Logger } from '../util/logger.service';

/** The list or record in a metadata value, whose quotes may be escaped. What can't be read counts as absent. */
export function metadataJson(value: string | null | undefined, logger: Logger): unknown {
  if (!value) return null;
  try {
    return JSON.parse(value);
  } catch {
    // Escaped quotes are tried next.
  }
  try {
    return JSON.parse(value.replaceAll('\\', ''));
  } catch (error) {
    logger.error(`The metadata "${value}" could not be read`, error);
    return null;
  }
}
