import type { FastifyRequest } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { Member, State } from '../ground/state';

export const bearerOf = ({ headers }: FastifyRequest) => /^Bearer (.+)$/i.exec(headers.authorization ?? '')?.[1];

/** The signed-in member; null for a guest. A bearer that is unknown or out of date is refused. */
export function memberOf(state: State, request: FastifyRequest): Member | null {
  const bearer = bearerOf(request);
  if (!bearer || bearer === 'null' || bearer === 'undefined') return null;
  const token = state.tokens.get(bearer);
  const member = token && state.members.get(token.memberId);
  if (!member || token.kind !== 'access' || token.expiresAt <= clock.now().getTime()) throw Refusal.unauthorized();
  return member;
}

/** The same where a guest has no business. */
export function requireMember(state: State, request: FastifyRequest): Member {
  const member = memberOf(state, request);
  if (!member) throw Refusal.unauthorized();
  return member;
}

/** Address of this server as the caller knows it, without a closing slash. */
export function rootOf(request: FastifyRequest) {
  return `${request.protocol}://${request.host}`;
}
