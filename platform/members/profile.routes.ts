/*
 * Registers the HTTP routes for accounts: reading, changing and deleting a profile, signing up and
 * in, passwords, and sign-in through another service or existing tokens. Routes find the member
 * either by the caller's token or by the e-mail address in the body. The routes that sign a member
 * in with a basket end in `completeSignIn`, which assigns the basket before the profile is
 * answered. All routes share the members, tokens and sign-in codes in `platform.state`. A new
 * account stays unconfirmed until its code is entered, and until then the guest's basket waits on
 * the member.
 */
import { randomUUID } from 'node:crypto';

import type { FastifyInstance } from 'fastify';

import { clock } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { Member, Platform } from '../ground/state';
import { bearerOf, requireMember, rootOf } from '../http/caller';
import { changeProfile, checkCode, checkPassword, setPassword, tenDigits, WRONG_LOGIN } from './identity';
import { endTokens, memberByEmail, newPair, profileAnswer, refreshPair, assignBasket, welcomeMember } from './members';
import { CODE } from './members.data';
import { LOGIN_TROUBLE, RATE_LIMITED_EMAIL, SIGN_UP_TROUBLE, TAKEN_PHONE } from './sign-in.data';

type Body = Record<string, unknown>;
interface Asked {
  Body: Body;
}

const emailOf = ({ email }: Body) =>
  String(email ?? '')
    .trim()
    .toLowerCase();

export function profileRoutes(app: FastifyInstance, platform: Platform) {
  signInRoutes(app, platform);
  passwordRoutes(app, platform);
  otherSignInRoutes(app, platform);

  app.get('/profiles', async (request) =>
    profileAnswer(platform.state, requireMember(platform.state, request), bearerOf(request)),
  );
  app.put<Asked>('/profiles', async (request) => {
    const member = requireMember(platform.state, request);
    changeProfile(member, request.body);
    return profileAnswer(platform.state, member, bearerOf(request));
  });
  app.delete('/profiles', async (request) => {
    const { id } = requireMember(platform.state, request);
    // Tokens refer to the member by id, so they are removed together with the member. Otherwise
    // they would point to an account that is gone.
    endSessions(platform, id);
    platform.state.members.delete(id);
    return {};
  });
}

/** Assigns the guest's basket to the member, and returns the profile with new tokens. */
function completeSignIn({ state }: Platform, member: Member, basketId?: unknown) {
  assignBasket(state, member, basketId);
  return profileAnswer(state, member);
}

/** Stores the guest's basket until the member has entered the code for the new account. */
function keepBasket(member: Member, { basketId }: Body) {
  // Without a basket id, a basket stored earlier stays. With one, the newer basket replaces it.
  if (basketId) member.waitingBasket = String(basketId);
}

/**
 * Removes tokens of every kind, whereas a password change removes only those of kind `refresh`. A
 * Map allows entries to be deleted while it is being iterated.
 */
function endSessions({ state }: Platform, memberId: string) {
  for (const [text, token] of state.tokens) if (token.memberId === memberId) state.tokens.delete(text);
}

function signInRoutes(app: FastifyInstance, platform: Platform) {
  app.post<Asked>('/profiles/login', async ({ body }, reply) => {
    const email = emailOf(body);
    if (email === RATE_LIMITED_EMAIL) {
      return reply
        .code(429)
        .type('text/html')
        .send('<html><body>Error 1015: you are being rate limited.</body></html>');
    }
    // `Object.hasOwn` ignores inherited names, so an input such as `constructor` isn't taken for
    // an entry of the table.
    if (Object.hasOwn(LOGIN_TROUBLE, email)) throw Refusal.identity(LOGIN_TROUBLE[email]);
    const member = memberByEmail(platform.state, email);
    if (!member) throw Refusal.identity(WRONG_LOGIN);
    checkPassword(member, body['password']);
    // The password is checked first, so the answer that the account is unconfirmed, with the
    // member's id in it, comes after that check. The basket has to be stored before the throw,
    // because the app goes on with `/profiles/verify`, which takes no basket id.
    if (!member.confirmed) {
      keepBasket(member, body);
      const context = { deliveryMedium: 'EMAIL', sub: member.id, email };
      throw Refusal.identity({ error: 'ERROR_USER_IS_NOT_CONFIRMED', context });
    }
    return completeSignIn(platform, member, body['basketId']);
  });

  app.post<Asked>('/profiles', async ({ body }) => {
    const email = emailOf(body);
    // Refusals are thrown before the member is created, so a refused sign-up leaves no new account
    // behind.
    refuseSignUp(platform, email, body);
    const member = welcomeMember(platform.state, { email, password: String(body['password'] ?? ''), confirmed: false });
    changeProfile(member, body);
    keepBasket(member, body);
    logCode(email);
    return { userId: member.id, deliveryMedium: 'EMAIL' };
  });

  app.post<Asked>('/profiles/verify', async ({ body }) => {
    const member = memberByEmail(platform.state, emailOf(body));
    checkCode(member, body['code']);
    member.confirmed = true;
    checkPassword(member, body['password']);
    // No basket id is passed, since sign-up or a refused login has already stored the basket on
    // the member.
    return completeSignIn(platform, member);
  });
  app.post<Asked>('/profiles/resendConfirmationCode', async ({ body }) => {
    logCode(emailOf(body));
    return {};
  });

  app.post('/profiles/refresh', async (request) => refreshPair(platform.state, bearerOf(request)));
  app.delete('/profiles/logout', async (request) => {
    endTokens(platform.state, bearerOf(request) ?? '');
    return {};
  });
}

/** Writes the code to the console, because the platform sends no e-mails. */
const logCode = (email: string) => console.log(`The code for ${email} is ${CODE}.`);

/**
 * Throws the first reason against a sign-up, and returns nothing if there is none. The order
 * decides which error the app sees: the addresses with fixed errors, then missing fields, then a
 * known address, then the taken phone number.
 */
function refuseSignUp({ state }: Platform, email: string, body: Body) {
  if (Object.hasOwn(SIGN_UP_TROUBLE, email)) throw Refusal.identity(SIGN_UP_TROUBLE[email]);
  // The address needs characters other than spaces on both sides of an `@`, but no dot: `a@b`
  // passes, `a@` doesn't.
  if (!/^\S+@\S+$/.test(email) || !body['password'])
    throw Refusal.identity({ error: 'E-mail or password is missing.' });
  const known = memberByEmail(state, email);
  if (known?.confirmed) throw Refusal.identity({ error: 'An account with the given email already exists.' });
  // The account exists but is unconfirmed. The refusal then carries a `user` context instead of an
  // error text, and the basket of this newer attempt is kept.
  if (known) {
    keepBasket(known, body);
    const user = { deliveryMedium: 'EMAIL', sub: known.id, codeDestination: email, email };
    throw Refusal.identity({ context: { user } });
  }
  if (tenDigits(body['phone']) === TAKEN_PHONE) throw Refusal.identity('Account already exists with phone number.');
}

function passwordRoutes(app: FastifyInstance, platform: Platform) {
  app.post<Asked>('/profiles/changepassword', async (request) => {
    const member = requireMember(platform.state, request);
    checkPassword(member, request.body['currentPassword'], { error: 'Incorrect username or password.' });
    setPassword(member, request.body['newPassword']);
    // Tokens of other kinds stay, so the request's own session can go on until its token ends, but
    // the old refresh tokens can't extend it.
    for (const [text, { memberId, kind }] of platform.state.tokens) {
      if (memberId === member.id && kind === 'refresh') platform.state.tokens.delete(text);
    }
    return {};
  });
  // The response doesn't reveal whether the member exists.
  app.post<Asked>('/profiles/resetpassword', async (request) => {
    const email = emailOf(request.body);
    logCode(email);
    const site = request.headers.origin ?? rootOf(request);
    console.log(`${site}/account/forgot-password?${new URLSearchParams({ email, code: CODE })}`);
    return { userName: email, deliveryMedium: 'EMAIL' };
  });
  app.post<Asked>('/profiles/confirmresetpassword', async ({ body }) => {
    const member = memberByEmail(platform.state, emailOf(body));
    checkCode(member, body['code']);
    setPassword(member, body['password']);
    // After a reset, tokens of every kind go, so each device has to sign in again.
    endSessions(platform, member.id);
    return {};
  });
}

/** Sign-in without a password: by another service, or by older tokens. */
function otherSignInRoutes(app: FastifyInstance, platform: Platform) {
  app.post<Asked>('/profiles/sso', async (request) => {
    const { provider, providerToken, redirectUri, basketId } = request.body;
    // The route serves two steps. Without a provider token, it answers with the path of the stub
    // sign-in page, which gets the basket id in its query. With a token, it completes the sign-in.
    if (!providerToken) {
      const names = { provider: String(provider), redirect_uri: String(redirectUri), state: randomUUID() };
      const query = new URLSearchParams(names);
      if (basketId) query.set('basket', String(basketId));
      return { redirectUri: `/stub/signin?${query}` };
    }
    return completeSignIn(platform, findOrCreateMember(platform, emailOf(request.body), request.body), basketId);
  });
  app.get<{ Querystring: { code?: string } }>('/cognito/authorization', async ({ query: { code = '' } }) => {
    const { signInCodes } = platform.state;
    const found = signInCodes.get(code);
    // The code is deleted before its expiry is checked, so it works at most once, and an expired
    // one doesn't stay in the map.
    signInCodes.delete(code);
    if (!found || found.expiresAt < clock.now().getTime()) throw Refusal.identity({ error: 'invalid_grant' });
    return completeSignIn(platform, findOrCreateMember(platform, found.email), found.basketId);
  });

  app.post<{ Body: { tokens?: { token?: string }[] } }>('/profiles/token-exchange', async ({ body }) => {
    // Unknown tokens become undefined and are skipped, so of an unknown and a known token, the
    // second is taken. Without a list of tokens, the result is undefined and the request is
    // refused.
    const known = body.tokens?.map(({ token = '' }) => platform.state.tokens.get(token)).find((token) => token);
    if (!known || known.expiresAt < clock.now().getTime()) throw Refusal.unauthorized();
    return { authToken: newPair(platform.state, known.memberId) };
  });
}

/** Finds a member by e-mail, or creates one with an incomplete profile. */
function findOrCreateMember({ state }: Platform, email: string | null, details: Body = {}): Member {
  // Null and an empty address both skip the search, and the new member then gets a made-up address
  // with eight random characters.
  const known = email && memberByEmail(state, email);
  if (known) return known;
  const address = email || `new-${randomUUID().slice(0, 8)}@example.com`;
  const member = welcomeMember(state, { email: address, password: randomUUID(), confirmed: true });
  // The details come last, so a first name that was sent replaces `Robin`, and the default stays
  // where the details lack the key.
  changeProfile(member, { firstName: 'Robin', lastName: 'Newleaf', ...details });
  return member;
}
