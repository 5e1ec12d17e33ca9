/*
 * Serves the steps of paying for a basket: the billing schemes of its store, gift card balances,
 * aliases for card data, checkout tokens and the submission. A checkout stores a token for the
 * member in the shared state, and a later submission can present it in place of the usual
 * identification of the caller. The payment itself is checked and applied by `submit`; the handler
 * then decides how the answer is delivered.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';

import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

import { openBasket } from '../baskets/baskets';
import { clock, HOUR } from '../ground/clock';
import { Refusal } from '../ground/errors';
import type { BillingScheme } from '../ground/records';
import type { Member, Platform } from '../ground/state';
import { memberOf } from '../http/caller';
import { loseResponse } from '../http/failures';
import { kitchenDataOf } from '../stores/stores';
import { BILLING_SCHEMES } from './billing.data';
import { giftBalance, needsPin } from './gift-cards';
import { orderNow } from './orders';
import { submit, type Payment } from './payments';

interface OfBasket {
  Params: { id: string };
}

export function paymentRoutes(app: FastifyInstance, platform: Platform) {
  app.get<OfBasket>('/olo/baskets/:id/billingschemes', async (request) => {
    const member = memberOf(platform.state, request);
    const { vendorid } = openBasket(platform.state, request.params.id, member);
    return { billingschemes: schemesAt(vendorid, member) };
  });
  app.post<{ Body: { cardnumber?: string; pin?: string } }>(
    '/olo/baskets/:id/billingschemes/:scheme/retrievebalance',
    async ({ body: { cardnumber = '', pin = '' } }) => {
      if (cardnumber.startsWith('6008')) throw Refusal.ordering(860);
      return giftBalance(platform.state, cardnumber, pin);
    },
  );
  app.post<{ Body: { cardnumber?: string } }>('/olo/billingschemes/:scheme/binvalidation', async ({ body }) => ({
    ispinrequired: needsPin(body.cardnumber ?? ''),
  }));

  // cardBehind takes these aliases apart again and compares the id in both, so their form must
  // change in both places. An unknown id gives an empty list, not an error.
  app.get<OfBasket>('/pci/tokens/:id', async ({ params: { id } }) =>
    platform.state.cards.has(id) ? [{ transactionId: id, aliasCC: `cc-${id}`, aliasCVV: `cvv-${id}` }] : [],
  );
  app.post<OfBasket>('/olo/baskets/:id/checkout', async (request) => {
    const member = memberOf(platform.state, request);
    // The basket itself isn't used. If this call throws, no token is issued.
    openBasket(platform.state, request.params.id, member);
    const accesstoken = randomUUID();
    const expiresAt = clock.now().getTime() + 2 * HOUR;
    // A guest's checkout is stored with `null` as the member. The expiry has to match the
    // `ttlInHours` in the answer.
    platform.state.checkouts.set(accesstoken, { memberId: member?.id ?? null, expiresAt });
    return { accesstoken, ttlInHours: 2 };
  });

  const pay = async (request: FastifyRequest, reply: FastifyReply) => {
    const { state } = platform;
    const payment = request.body as Payment & { accessToken?: string };
    // A token in the payment takes precedence over the member that the request itself belongs to.
    const member = payment.accessToken ? memberInCheckout(payment.accessToken) : memberOf(state, request);
    const { id } = request.params as OfBasket['Params'];
    const asked = state.baskets.get(id);
    // Counted before the basket and the payment are checked, so refused attempts count as well.
    if (asked) asked.submissions++;
    const basket = openBasket(state, id, member);
    const { placed, drops, slow } = submit(state, basket, payment, member);
    // The order exists by now. Losing or delaying the response changes what the client sees, not
    // what was placed and charged.
    if (drops) return loseResponse(reply);
    if (slow) await sleep(slow);
    // Worked out after the delay, so the status fits the moment of the answer.
    return orderNow(placed);
  };
  /** The checkout frame identifies the payer by its own token. */
  const memberInCheckout = (accessToken: string) => {
    const checkout = platform.state.checkouts.get(accessToken);
    // Unknown and expired tokens get the same refusal.
    if (!checkout || checkout.expiresAt < clock.now().getTime()) {
      throw Refusal.ordering(202, 'This checkout has ended. Start it again.');
    }
    // `null` means that a guest pays. It is a valid result, unlike a missing checkout.
    return platform.state.members.get(checkout.memberId ?? '') ?? null;
  };
  // One handler serves all three paths, because chargesOf tells from the body whether there is one
  // payment or several.
  for (const path of ['/pci/submit/:id', '/olo/baskets/:id/submit', '/olo/baskets/:id/submit/multiplepayments']) {
    app.post(path, pay);
  }

  app.post('/olo/apple-pay/create-session', async () => ({
    merchantSessionIdentifier: 'local',
    displayName: "Mapley's",
  }));
  app.get('/transactionId', async () => ({ transactionId: randomUUID(), orderId: randomUUID() }));
}

/**
 * Copies each scheme, so that the accounts of one member don't end up in the shared table. Guests
 * get empty account lists, and stores without payment on site don't offer 'payinstore'.
 */
function schemesAt(vendorid: number, member: Member | null): BillingScheme[] {
  const { paysInStore, asksFullAddress } = kitchenDataOf(vendorid);
  return BILLING_SCHEMES.filter(({ type }) => paysInStore || type !== 'payinstore').map((scheme) => ({
    ...scheme,
    supportsfulladdresscollection: asksFullAddress && scheme.type === 'creditcard',
    accounts: member?.accounts.filter(({ accounttype }) => accounttype === scheme.type) ?? [],
  }));
}
