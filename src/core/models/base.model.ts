/**
 * What a model is built from: the platform's record, a stored copy, or another model. A record written in the code may name
 * only the model's own fields; what the platform sends beyond them is carried along.
 */
export type ModelData<T> = { [K in keyof T]?: FieldInput<T[K]> };

/** Texts, numbers and flags keep their type; all else is turned into models or times by the constructor. */
type FieldInput<V> = [NonNullable<V>] extends [string | number | boolean] ? V | null | undefined : unknown;

type ModelClass = new (data: never) => BaseModel;

/**
 * Root of all domain records: a model holds its defaults and everything that the platform sent.
 *
 * Each class calls `initialize` in its own constructor: its defaults are set after `super()`, and would replace what that had
 * filled in. A field with `null!` is typed as present, since the platform always sends it, but is null in a model built from
 * nothing, and is sent so; one with `!` alone may be absent.
 */
export abstract class BaseModel {
  /** Copies every key of the data, empty values too, except those that its `ignore` list names. */
  initialize(data?: object | null): void {
    if (!data) return;
    const source = data as Record<string, unknown> & { ignore?: string[] };
    const target = this as Record<string, unknown>;
    for (const key of Object.keys(source)) {
      if (key !== 'ignore' && !source.ignore?.includes(key)) target[key] = source[key];
    }
  }
}

/** A copy of the record, in the type that says what was sent. The caller's own stays as it is: it may be the store's. */
export function copyOf<Sent extends object = Record<string, unknown>>(data: object | null | undefined): Partial<Sent> {
  return { ...data };
}

/** Such a copy in which the named fields, lists or single records, are models. */
export function withModels<Sent extends object = Record<string, unknown>>(
  data: object | null | undefined,
  models: Record<string, ModelClass>,
): Sent {
  const record: Record<string, unknown> = { ...data };
  for (const [key, Model] of Object.entries(models)) {
    const value = record[key];
    if (Array.isArray(value)) record[key] = value.map((entry) => new Model(entry as never));
    else if (value && typeof value === 'object') record[key] = new Model(value as never);
  }
  return record as Sent;
}
