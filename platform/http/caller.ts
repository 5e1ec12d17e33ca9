import type { FastifyRequest } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { Member, State } from '../ground/state';

export const bearerOf = ({ headers }: FastifyRequest) => /^Bearer (.+)$/i.exec(headers.authorization ?? '')?.[1];

/** Returns the signed-in member, or `null` for a guest. Throws if the access token isn't valid. */
export function memberOf(state: State, request: FastifyRequest): Member | null {
  const bearer = bearerOf(request);
  if (!bearer || bearer === 'null' || bearer === 'undefined') return null;
  const token = state.tokens.get(bearer);
  const member = token && state.members.get(token.memberId);
  if (!member || token.kind !== 'access' || token.expiresAt <= clock.now().getTime()) throw Refusal.unauthorized();
  return member;
}

/** Like `memberOf`, but throws for a guest. */
export function requireMember(state: State, request: FastifyRequest): Member {
  const member = memberOf(state, request);
  if (!member) throw Refusal.unauthorized();
  return member;
}

/** This server's address as in the request, without a trailing slash. */
export function rootOf(request: FastifyRequest) {
  return `${request.protocol}://${request.host}`;
}
