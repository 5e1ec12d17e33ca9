/** A failure that the app itself reports, in the platform's format, so that callers can read both in the same way. */
export class AppRefusal extends Error {
  readonly num?: number;
  readonly error?: string;

  constructor({ num, error }: { num?: number; error?: string }) {
    super(error);
    this.num = num;
    this.error = error;
  }
}
