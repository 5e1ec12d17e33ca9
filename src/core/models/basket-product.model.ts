import { toFixedNumber } from '../util/number';
import { BaseModel, ModelData, withModels } from './base.model';
import type { Product } from './product.model';

/** One chosen option of a line. */
export class BasketChoice extends BaseModel {
  choiceid!: number;
  optionid?: number;
  name?: string;
  quantity?: number;
  price?: number;
  /** How deep the option lies below the product's own options. */
  indent?: number;
  metric?: number;
  choices?: BasketChoice[];

  constructor(data?: ModelData<BasketChoice> | null) {
    super();
    this.initialize(data);
    this.choiceid ??= this.optionid!;
  }
}

/** A line of a basket, a placed order or a favourite order. */
export class BasketProduct extends BaseModel {
  id: number = null!;
  /** The menu product's id; the platform writes it under this name or the next. */
  productid: number = null!;
  productId: number = null!;
  name: string = null!;
  slug?: string;
  quantity: number = null!;
  original_quantity: number = null!;
  choices: BasketChoice[] = [];
  displayChoices: BasketChoice[] = [];
  choicecustomfields: unknown[] = [];
  options: Record<string, unknown> | null = null;
  specialinstructions: string | null = null;
  recipient = '';
  status: string | null = null;
  totalcost: number = null!;
  costperproduct: number = null!;
  disabled = false;
  /** The menu's product of this line; attached when a basket arrives, absent when the menu lacks it. */
  categoryProduct?: Product;

  constructor(data?: ModelData<BasketProduct> | null) {
    super();
    this.initialize(withModels(data, { choices: BasketChoice }));
    this.original_quantity ??= this.quantity;
    this.costperproduct ??= this.unitCost();
    this.addDisplayChoices(this.choices ?? []);
  }

  /** True when both lines are of the same menu product, whichever name its id came under. */
  equals(other: BasketProduct): boolean {
    const ids = [this.productid, this.productId].filter((id) => id != null);
    const others = [other.productid, other.productId].filter((id) => id != null);
    return ids.some((id) => others.includes(id)) || (!ids.length && !others.length);
  }

  /** Fills `displayChoices`: options of one name and price appear once, with their quantities summed. */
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
