import { FormControl, FormGroup, ValidatorFn } from '@angular/forms';
import { omit } from '../util/omit';

type Fields<T> = { [Name in keyof T]: FormControl<T[Name]> };
type Rules<T> = { [Name in keyof T]?: ValidatorFn[] };

/**
 * A form for data stored on the platform. `changes()` returns only the fields that were changed here, so that a save
 * needn't overwrite changes made elsewhere. All other fields follow the platform.
 */
export class KeptForm<T extends object> extends FormGroup<Fields<T>> {
  private sent: Partial<T> = {};

  constructor(
    private kept: T,
    rules: Rules<T> = {},
  ) {
    const field = ([name, value]: [string, unknown]) => {
      const validators = rules[name as keyof T];
      return [name, new FormControl(value, { nonNullable: true, validators })];
    };
    super(Object.fromEntries(Object.entries(kept).map(field)) as Fields<T>);
  }

  /** The stored data, without changes in the form. */
  saved(): T {
    return this.kept;
  }

  changes(): Partial<T> {
    const known = { ...this.kept, ...this.sent };
    const same = (Object.keys(known) as (keyof T)[]).filter((name) => this.controls[name].value === known[name]);
    return omit(this.getRawValue() as T, same);
  }

  /** Returns the changes to send now. A field that changes again during the request is sent again later. */
  takeChanges(): Partial<T> {
    const changes = this.changes();
    this.sent = { ...this.sent, ...changes };
    return changes;
  }

  /** Updates the stored data. Changed fields keep their input. */
  follow(kept: T): void {
    const changed = Object.keys(this.changes()) as (keyof T)[];
    this.kept = kept;
    this.sent = {};
    this.patchValue(omit(kept, changed) as Parameters<this['patchValue']>[0]);
  }

  /** Marks sent changes as saved. */
  accept(): void {
    this.follow({ ...this.kept, ...this.sent });
  }

  /** Discards the changes. */
  restore(kept: T = this.kept): void {
    this.kept = kept;
    this.sent = {};
    this.reset(kept as Parameters<this['reset']>[0]);
  }
}
