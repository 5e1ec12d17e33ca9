interface Refusal {
  name?: unknown;
  num?: unknown;
  status?: unknown;
  message?: unknown;
  errorMessage?: unknown;
  error?: Level | Level[] | null;
  errors?: Faults | Entry[] | null;
  unauthorized?: unknown;
}
/** Errors of an account or a receipt, by field. */
type Faults = Partial<Record<'base' | 'email' | 'unauthorized', unknown>>;
type Entry = { message?: unknown; detail?: unknown } | null;
type Level = Refusal | string;

/** Names of errors whose message is for programmers, such as "Cannot read properties of null". */
const PROGRAMMING_ERROR = /^(Type|Reference|Range|Syntax|URI|Eval|Internal)Error$/;

/** Whether the browser has thrown the error, because the code is wrong or a response isn't as expected. */
export function isProgrammingError(failure: unknown): failure is Error {
  return (
    failure instanceof DOMException || PROGRAMMING_ERROR.test(String((failure as Refusal | null | undefined)?.name))
  );
}

/** The platform's number of a failure; `null` if there is none. Prefers the number of the inner `error`. */
export function numberOf(failure: unknown): number | null {
  const nums = levelsOf(failure).map((level) => (level as Refusal).num);
  return nums.find((num) => typeof num === 'number') ?? null;
}

/** Returns the texts of a failure, the best ones first. Some are missing or not for guests. */
export function textsOf(failure: unknown): unknown[] {
  const levels = levelsOf(failure);
  const records = levels.filter((level) => typeof level === 'object');
  return [
    ...records
      .filter((record) => !hasTechnicalMessage(record))
      .flatMap(({ message, errorMessage }) => [message, errorMessage]),
    ...levels.filter((level) => typeof level === 'string'),
    ...records.flatMap(({ errors, unauthorized }) => [...listed(errors), unauthorized].flat()),
  ];
}

/** The message of a failed request contains a URL. */
function hasTechnicalMessage(record: Refusal): boolean {
  return record.name === 'HttpErrorResponse' || isProgrammingError(record);
}

function listed(errors: Refusal['errors']): unknown[] {
  if (Array.isArray(errors)) return errors.flatMap((entry) => [entry?.message, entry?.detail]);
  return [errors?.base, errors?.email, errors?.unauthorized];
}

/** Returns the nested records and texts, innermost first. Ignores the text of a server error. */
export function levelsOf(failure: unknown): Level[] {
  const top = failure as Refusal | null | undefined;
  const isBroken = typeof top?.error === 'string' && Number(top.status) >= 500;
  const body = isBroken ? null : (top?.error as Refusal | null | undefined);
  return [body?.error, body, top].flat().filter((level): level is Level => level != null);
}
