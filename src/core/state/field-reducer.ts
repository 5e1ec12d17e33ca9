import { AppStateAction } from './app-state';

/** The payload of each action: its field's value. */
export type FieldPayloads<State, Fields extends Record<string, keyof State>> = {
  [Name in keyof Fields]: State[Fields[Name]];
};

/**
 * Creates a reducer for actions that each set one field. It returns the same record for other actions, so that
 * selectors don't emit.
 */
export function fieldReducer<State extends object>(fields: Record<string, keyof State | undefined>) {
  return (state = {} as State, { type, payload }: AppStateAction): State => {
    const field = fields[type];
    return field ? { ...state, [field]: payload } : state;
  };
}
