import { addSampleMembers } from './members';
import { createState } from './state';

/** The memory that every start and every reset begins with. */
export function sampleState() {
  const state = createState();
  addSampleMembers(state);
  return state;
}
