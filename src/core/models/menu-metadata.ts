import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';

/** A picture of a category, product or option; `groupname` says where it is shown. */
export interface MenuImage {
  groupname: string;
  filename: string;
  url?: string | null;
}

/** A part of the menu with metadata. */
export interface WithMetadata {
  name?: string;
  metadata?: { key: string | null; value: string | null }[] | null;
}

/** Converts a name for URLs: "Big Breakfast Platter!" becomes "big-breakfast-platter". */
export function slugify(text: string): string {
  return text
    .toLowerCase()
    .replace(/\s+/g, '-')
    .replace(/[^\w-]/g, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '');
}

/** The value of the first entry with this key. */
export function metadataValue(item: WithMetadata | null | undefined, key: string): string | undefined {
  return entriesOf(item).find((entry) => entry.key === key)?.value ?? undefined;
}

export function hasMetadata(item: WithMetadata | null | undefined, key: string, value: string): boolean {
  return entriesOf(item).some((entry) => entry.key === key && entry.value === value);
}

/** The file name of the first image in a group. */
export function imageFile(images: MenuImage[] | null | undefined, group: string | undefined): string | undefined {
  return Array.isArray(images) ? images.find((image) => image.groupname === group)?.filename : undefined;
}

/** The URL of a product's image, or of the default image. `path` is the menu's `imagepath`. */
export function pictureAddress(path: string | null | undefined, file: string | null | undefined): string {
  return file ? `${path ?? ''}${file}` : (CoreEnvironment.emptyProductImage ?? '');
}

/** The entries of an item's metadata with its availability rules. */
export function availabilityEntries(item: WithMetadata) {
  return entriesOf(item).filter((entry) => entry.key?.includes('availability'));
}

/** Parses the availability rules in an item's metadata; `undefined` if there are none. Logs and skips invalid rules. */
export function availabilityRecords(item: WithMetadata, logger: Logger): object[] | undefined {
  const entries = availabilityEntries(item);
  if (!entries.length) return undefined;
  return entries.flatMap(({ value }) => {
    try {
      return JSON.parse((value ?? '').replaceAll('\\', '')) as object | object[];
    } catch (error) {
      logger.error(`The hours of "${item.name}" could not be read: ${value}`, error);
      return [];
    }
  });
}

function entriesOf(item: WithMetadata | null | undefined) {
  return Array.isArray(item?.metadata) ? item.metadata : [];
}
