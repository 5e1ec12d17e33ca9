/** A refusal by the app itself, in the form of the platform's own: whoever reads the one reads the other. */
export class AppRefusal extends Error {
  readonly num?: number;
  readonly error?: string;

  constructor({ num, error }: { num?: number; error?: string }) {
    super(error);
    this.num = num;
    this.error = error;
  }
}
