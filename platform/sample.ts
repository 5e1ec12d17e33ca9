import { createState, type State } from './ground/state';
import { createMember } from './members/members';
import { MEMBERS, PASSWORD, type MemberRow } from './members/members.data';
import { addGuestOrders, fillAnn } from './sample-member';

/** The state after a start or a reset. */
export function sampleState() {
  const state = createState();
  const [ann] = MEMBERS.map((row) => addMember(state, row));
  fillAnn(state, ann);
  addGuestOrders(state);
  return state;
}

/** Adds a copy of Ann with its own e-mail address, so that parallel tests don't affect each other. */
export function copyAnn(state: State) {
  const email = `ann-${state.members.size}@example.com`;
  fillAnn(state, addMember(state, { ...MEMBERS[0], email }));
  return { email };
}

function addMember(state: State, { email, firstName, lastName, confirmed = true, profile }: MemberRow) {
  const member = createMember(state, { email, password: PASSWORD, confirmed });
  Object.assign(member.profile, {
    firstName,
    lastName,
    phone: '9375550100',
    zipCode: '45402',
    termsAcceptDate: '2026-01-15T12:00:00.000Z',
    ...profile,
  });
  return member;
}
