/** The number and the text of a failure of the ordering platform. */
interface OrderingFailure {
  num: number | null;
  message: string;
}

interface Level {
  status?: unknown;
  name?: unknown;
  num?: unknown;
  message?: unknown;
  error?: Level | null;
  errors?: { unauthorized?: unknown[] } | null;
  unauthorized?: unknown[] | null;
}

/** Texts of a server that answers with a page instead of a record are not for people. */
const readable = (text: unknown): text is string => typeof text === 'string' && /^\s*[^\s<]/.test(text);

/**
 * Reads a failure in whatever form it comes: the failed request, its body, a text, or a list of refused lines, of which the
 * first one speaks. Number and text may sit in the inner `error` or beside it; the inner ones count first. There is always a
 * text, if need be the given one.
 */
export function orderingFailure(failures: unknown, otherwise?: string): OrderingFailure {
  const [failure] = [failures].flat();
  const top = failure as Level | null | undefined;
  const levels = [top?.error?.error, top?.error, top].filter((level) => level != null);
  const texts = [
    // The text of a failed request itself names an address.
    ...levels
      .filter(({ name }) => name !== 'HttpErrorResponse' && name !== 'SyntaxError')
      .map(({ message }) => message),
    failure,
    top?.errors?.unauthorized?.[0],
    top?.unauthorized?.[0],
  ];
  return {
    num: levels.map(({ num }) => num).find((num) => typeof num === 'number') ?? null,
    message: texts.find(readable) ?? otherwise ?? usualText(failure),
  };
}

/** A request without any answer has the status 0. */
function usualText(failure: unknown): string {
  const isAnswered = (failure as Level | null | undefined)?.status !== 0;
  return isAnswered ? 'Something went wrong' : 'Check your connection, then try again.';
}
