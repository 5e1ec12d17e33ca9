import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';

/** A picture of a category, product or option; the group says where it is shown. */
export interface MenuImage {
  groupname: string;
  filename: string;
  url?: string | null;
}

/** Anything of the menu that carries key-value entries. */
export interface WithMetadata {
  name?: string;
  metadata?: { key: string; value: string }[] | null;
}

/** The address form of a name: "Big Breakfast Platter!" becomes "big-breakfast-platter". */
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
  return entriesOf(item).find((entry) => entry.key === key)?.value;
}

export function hasMetadata(item: WithMetadata | null | undefined, key: string, value: string): boolean {
  return entriesOf(item).some((entry) => entry.key === key && entry.value === value);
}

/** The file of the first picture of a group. */
export function imageFile(images: MenuImage[] | null | undefined, group: string | undefined): string | undefined {
  return Array.isArray(images) ? images.find((image) => image.groupname === group)?.filename : undefined;
}

/** Where the picture of a product is, or the one for products without; each file name continues the path of the menu. */
export function pictureAddress(path: string | null | undefined, file: string | null | undefined): string {
  return file ? `${path ?? ''}${file}` : (CoreEnvironment.emptyProductImage ?? '');
}

/**
 * The availability rules written into an item's metadata, or nothing when it has no such entry.
 * One that can't be read is logged and left out.
 */
export function availabilityRecords(item: WithMetadata, logger: Logger): object[] | undefined {
  const entries = entriesOf(item).filter((entry) => entry.key?.includes('availability'));
  if (!entries.length) return undefined;
  return entries.flatMap(({ value }) => {
    try {
      return JSON.parse(value.replaceAll('\\', '')) as object | object[];
    } catch (error) {
      logger.error(`The hours of "${item.name}" could not be read: ${value}`, error);
      return [];
    }
  });
}

function entriesOf(item: WithMetadata | null | undefined) {
  return Array.isArray(item?.metadata) ? item.metadata : [];
}
