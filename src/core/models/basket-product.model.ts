import { toFixedNumber } from '../util/number';
import { BaseModel, ModelData, withModels } from './base.model';
import type { Product } from './product.model';

/** A chosen option of a line. */
export class BasketChoice extends BaseModel {
  choiceid!: number;
  optionid?: number;
  name?: string;
  quantity?: number;
  price?: number;
  /** Nesting level; 0 for the product's own options. */
  indent?: number;
  metric?: number;
  choices?: BasketChoice[];

  constructor(data?: ModelData<BasketChoice> | null) {
    super();
    this.initialize(data);
    this.choiceid ??= this.optionid!;
  }
}

/** The fields of a line that the guest fills in. */
export type GuestFields = Required<Pick<BasketProduct, 'specialinstructions' | 'recipient'>>;

/** Returns the guest's fields of a line. Its copies keep them, and two lines are equal only if these fields are. */
export function guestFieldsOf({ specialinstructions, recipient }: GuestFields): GuestFields {
  return { specialinstructions, recipient };
}

/**
 * A line of a basket, a placed order or a favourite order. Contains all fields that the platform sends. A field that
 * the guest fills in also belongs in `GuestFields`, because otherwise a changed or copied line loses it. The local
 * platform receives it as part of `LineInput` (`platform/ground/state.ts`), and sends it as part of `Line`
 * (`records.ts`).
 */
export class BasketProduct extends BaseModel {
  id: number = null!;
  /** The menu product's id. A line that the app creates may have it only under this name. */
  productid: number = null!;
  productId: number | null = null;
  name: string = null!;
  slug?: string;
  quantity: number = null!;
  original_quantity: number = null!;
  choices: BasketChoice[] = [];
  displayChoices: BasketChoice[] = [];
  choicecustomfields: unknown[] = [];
  options: Record<string, unknown> | null = null;
  specialinstructions: string | null = null;
  recipient: string | null = '';
  status: string | null = null;
  totalcost: number = null!;
  costperproduct: number = null!;
  disabled = false;
  /** The menu's product, added when a basket is received, if the menu could be loaded and has it. */
  categoryProduct?: Product;

  constructor(data?: ModelData<BasketProduct> | null) {
    super();
    this.initialize(withModels(data, { choices: BasketChoice }));
    // The platform may send the quantity as text. Then a sum would join the texts.
    this.quantity &&= Number(this.quantity);
    this.original_quantity ??= this.quantity;
    this.costperproduct ??= this.unitCost();
    this.addDisplayChoices(this.choices);
  }

  /** Whether both lines have the same menu product, under either name of its id, or neither has an id. */
  equals(other: BasketProduct): boolean {
    const ids = [this.productid, this.productId].filter((id) => id != null);
    const others = [other.productid, other.productId].filter((id) => id != null);
    return ids.some((id) => others.includes(id)) || (!ids.length && !others.length);
  }

  /** Fills `displayChoices`, where options with the same name and price are combined. */
  addDisplayChoices(choices: BasketChoice[]): void {
    const merged = new Map<string, BasketChoice>();
    for (const choice of choices) {
      const key = `${choice.name}${choice.price ?? 0}`;
      const shown = merged.get(key);
      const quantity = (shown?.quantity ?? 0) + (choice.quantity ?? 1);
      merged.set(key, new BasketChoice({ ...(shown ?? choice), quantity }));
    }
    this.displayChoices = [...merged.values()];
  }

  private unitCost(): number {
    return this.totalcost && this.quantity > 1 ? toFixedNumber(this.totalcost / this.quantity, 2) : this.totalcost;
  }
}
