import { Logger } from '../util/logger.service';

/** Parses the JSON in a metadata value, whose quotes may be escaped. Returns `null` if it is invalid. */
export function metadataJson(value: string | null | undefined, logger: Logger): unknown {
  if (!value) return null;
  try {
    return JSON.parse(value);
  } catch {
    // Try again without the escapes.
  }
  try {
    return JSON.parse(value.replaceAll('\\', ''));
  } catch (error) {
    logger.error(`The metadata "${value}" could not be read`, error);
    return null;
  }
}
