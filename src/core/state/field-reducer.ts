import { AppStateAction } from './app-state';

/** What each action of a table carries: the value of its field. */
export type FieldPayloads<State, Fields extends Record<string, keyof State>> = {
  [Name in keyof Fields]: State[Fields[Name]];
};

/**
 * The reducer of a slice whose actions each put their payload into one field. For any other action it returns the very same
 * record, so that no selector has anything to tell.
 */
export function fieldReducer<State extends object>(fields: Record<string, keyof State | undefined>) {
  return (state = {} as State, { type, payload }: AppStateAction): State => {
    const field = fields[type];
    return field ? { ...state, [field]: payload } : state;
  };
}
