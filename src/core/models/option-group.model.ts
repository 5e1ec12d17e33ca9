/*
 * Turns the raw option groups of a product into nested models with uniform numbers, texts and
 * image names. `OptionGroup` and `ModifierOption` build each other through `withModels`, so one
 * constructor call creates the whole tree, and the inner levels are complete before the outer one
 * goes on. An option relies on this when it takes over the price of a hidden group inside it.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from '../util/logger.service';
import { BaseModel, ModelData, withModels } from './base.model';
import { hasMetadata, imageFile, MenuImage } from './menu-metadata';
import { MetadataEntry } from './metadata.model';
import type { ProductAvailability } from './product.model';

const groupLogger = new Logger('OptionGroup');
const optionLogger = new Logger('ModifierOption');

const GROUP_NUMBERS = [
  'minselects',
  'maxselects',
  'minchoicequantity',
  'maxchoicequantity',
  'minaggregatequantity',
  'maxaggregatequantity',
  'choicequantityincrement',
  'supportschoicequantities',
] as const;

/** A group of options of a product, or of one of its options. */
export class OptionGroup extends BaseModel {
  id: number = null!;
  product_id: number | null = null;
  description = '';
  explanationtext: string | null = null;
  parentchoiceid: number | null = null;
  parent_option_id: number | null = null;
  mandatory: boolean = null!;
  /** How many options the guest can select. A maximum of 0 means no limit. */
  minselects: number = null!;
  maxselects: number = null!;
  /** Quantity limits of one option and of the group, and the step. */
  minchoicequantity: number = null!;
  maxchoicequantity: number = null!;
  minaggregatequantity: number = null!;
  maxaggregatequantity: number = null!;
  choicequantityincrement: number = null!;
  /** 1 when options have quantities. */
  supportschoicequantities: number = null!;
  created_at: string | null = null;
  updated_at: string | null = null;
  metadata: MetadataEntry[] = [];
  options: ModifierOption[] = [];

  constructor(data: ModelData<OptionGroup>) {
    super();
    const record = withModels(data, { options: ModifierOption });
    record['description'] ??= '';
    // The values may arrive as other types: `null` becomes 0, "2" becomes 2 and `true` becomes 1.
    // A maximum sent as `null` thus means no limit.
    for (const field of GROUP_NUMBERS) record[field] = Number(record[field]);
    this.initialize(cleanFields(record, data instanceof OptionGroup, groupLogger));
  }

  isHidden(): boolean {
    // Either sign is enough. The word may stand anywhere and in any case, so "Prep: Hidden" counts
    // without any metadata.
    return hasMetadata(this, 'display', 'hidden') || /hidden/i.test(this.description);
  }
}

/** An option, which may have nested groups. */
export class ModifierOption extends BaseModel {
  id: number = null!;
  chainoptionid?: number;
  optiongroup_id: number = null!;
  name: string = null!;
  description: string | null = null;
  cost: number = null!;
  isdefault: boolean = null!;
  displayid: number | null = null;
  children: unknown = null;
  created_at: string | null = null;
  updated_at: string | null = null;
  basecalories = 0;
  maxcalories = 0;
  availability?: ProductAvailability;
  metadata: MetadataEntry[] = [];
  modifiers: OptionGroup[] = [];
  images: MenuImage[] = [];
  imagefilename: string | null = null;
  mobileimagefilename: string | null = null;

  constructor(data?: ModelData<ModifierOption> | null) {
    super();
    const record = withModels(data, { modifiers: OptionGroup });
    // `Number(undefined)` would be `NaN`, so an absent value is replaced by 0 first.
    record['basecalories'] = Number(record['basecalories'] ?? 0);
    record['maxcalories'] = Number(record['maxcalories'] ?? 0);
    // Changes `record` in place, so the result isn't needed here.
    cleanFields(record, data instanceof ModifierOption, optionLogger);
    const { images } = record as { images?: MenuImage[] };
    const image = imageFile(images, CoreEnvironment.modifierImageId);
    // Without a mobile picture, the general one serves for both. If neither is found, file names
    // that the record already has are kept, since the fields are set only when there is a file.
    const mobileImage = imageFile(images, CoreEnvironment.modifierMobileImageId) ?? image;
    if (image) record['imagefilename'] = image;
    if (mobileImage) record['mobileimagefilename'] = mobileImage;
    this.initialize(record);
    // Has to follow `initialize`, which sets the `cost` and `modifiers` that it reads.
    this.usePriceOfHiddenGroup();
  }

  /** If the option has no price, uses that of a hidden nested group. */
  private usePriceOfHiddenGroup(): void {
    for (const group of this.modifiers) {
      const [first] = group.options;
      // Once the option has a price, the remaining groups are skipped: with hidden groups at 1.5
      // and 1, it costs 1.5 and the second group keeps its 1. A first option that costs 0 leaves
      // the search open for the next group.
      if (this.cost || !first || !group.isHidden()) continue;
      this.cost = first.cost;
      // The price moves instead of being copied, so that it isn't present at both levels.
      first.cost = 0;
    }
  }
}

/** Cleans description and metadata. A copy keeps its description, otherwise it would lose a second colon. */
function cleanFields(record: Record<string, unknown>, isCopy: boolean, logger: Logger): Record<string, unknown> {
  const { description, metadata } = record;
  // With a string as pattern, `replace` removes only the first colon: "Add Ons: pick: some"
  // becomes "Add Ons pick: some".
  if (typeof description === 'string' && !isCopy) record['description'] = description.replace(':', '');
  // New entries are made even for a copy, so that it doesn't share them with its source.
  if (Array.isArray(metadata)) record['metadata'] = metadata.map((entry) => new MetadataEntry(entry as object));
  else if (metadata) logger.log('The metadata is not a list', record);
  return record;
}
