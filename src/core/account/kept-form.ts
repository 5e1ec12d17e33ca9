import { FormControl, FormGroup, ValidatorFn } from '@angular/forms';
import { omit } from '../util/omit';

type Fields<T> = { [Name in keyof T]: FormControl<T[Name]> };
type Rules<T> = { [Name in keyof T]?: ValidatorFn[] };

/**
 * A form over what the platform keeps. It knows what was changed here: only that is sent, so that it writes over nothing that
 * was changed elsewhere meanwhile, and all the rest follows such a change.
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

  /** What the platform keeps, whatever the form shows. */
  saved(): T {
    return this.kept;
  }

  changes(): Partial<T> {
    const known = { ...this.kept, ...this.sent };
    const same = (Object.keys(known) as (keyof T)[]).filter((name) => this.controls[name].value === known[name]);
    return omit(this.getRawValue() as T, same);
  }

  /** What is to be sent now. A field that is changed again while that is under way counts as changed once more. */
  takeChanges(): Partial<T> {
    const changes = this.changes();
    this.sent = { ...this.sent, ...changes };
    return changes;
  }

  /** The platform keeps something else from now on. */
  follow(kept: T): void {
    const changed = Object.keys(this.changes()) as (keyof T)[];
    this.kept = kept;
    this.sent = {};
    this.patchValue(omit(kept, changed) as Parameters<this['patchValue']>[0]);
  }

  /** What was sent has arrived. */
  accept(): void {
    this.follow({ ...this.kept, ...this.sent });
  }

  /** Gives up what was changed here. */
  restore(kept: T = this.kept): void {
    this.kept = kept;
    this.sent = {};
    this.reset(kept as Parameters<this['reset']>[0]);
  }
}
