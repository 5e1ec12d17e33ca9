/** A failure that the app itself reports. `orderingFailure` reads its number and text like those of the platform. */
export class AppRefusal extends Error {
  readonly num?: number;
  readonly error?: string;

  constructor({ num, error }: { num?: number; error?: string }) {
    super(error);
    this.num = num;
    this.error = error;
  }
}

/** Rejects with this text. */
export function refuse(error: string): Promise<never> {
  return Promise.reject(new AppRefusal({ error }));
}
