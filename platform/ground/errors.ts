/** Default messages by error number. */
const MESSAGES: Record<number, string> = {
  101: "User doesn't own basket",
  200: 'The items for this offer are missing.',
  201: 'This coupon is no longer valid.',
  202: 'This request cannot be carried out.',
  203: 'The card was declined.',
  205: 'The security code was refused.',
  206: 'That time is no longer available.',
  208: 'The items for this reward are missing.',
  209: 'This basket was already submitted.',
  210: 'The kitchen is full at that time.',
  211: 'Iced Tea is sold out.',
  212: 'Pancake Stack is not sold at that time. Choose another time.',
  213: 'Some items cannot be ordered.',
  216: 'This reward cannot be used.',
  217: 'No more orders today.',
  218: 'This restaurant is closed.',
  219: 'No more orders today.',
  220: 'Some items cannot be ordered.',
  221: 'Not at this restaurant.',
  222: 'Some items cannot be ordered.',
  223: 'Some items cannot be ordered.',
  224: 'Some items of this order are sold out.',
  225: 'No more orders today.',
  860: 'Internal error.',
};

export const ORDERING_NUMBERS = Object.keys(MESSAGES).map(Number);

export interface IdentityError {
  error?: unknown;
  message?: string;
  context?: Record<string, unknown>;
  errors?: Record<string, unknown>;
}

/** Thrown by any code to refuse a request. The error handler sends `status` and `body`. */
export class Refusal extends Error {
  private constructor(
    readonly status: number,
    readonly body: unknown,
    message: string,
  ) {
    super(message);
  }

  /** The usual refusal. The app reads number and message at the top of the body or in `error`. */
  static ordering(num: number, message = MESSAGES[num] ?? MESSAGES[202], status = num === 860 ? 500 : 400) {
    return new Refusal(status, { num, message, error: { num, message } }, message);
  }

  static notFound(message = 'Not found.') {
    return Refusal.ordering(202, message, 404);
  }

  /** Only for a missing or invalid token, because the app then renews it or signs the member out. */
  static unauthorized() {
    return Refusal.ordering(202, 'Sign in first.', 401);
  }

  /** Mostly for profiles and sign-in. `body`, a record or a text, is sent as JSON. */
  static identity(body: IdentityError | string, status = 400) {
    return new Refusal(status, body, 'identity');
  }

  /** For points and rewards. `errors` is, for example, `{ base: ['This receipt was already used.'] }`. */
  static loyalty(errors: Record<string, string | string[]>, status = 422) {
    return new Refusal(status, { errors }, 'loyalty');
  }
}
