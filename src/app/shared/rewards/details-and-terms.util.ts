export interface DetailsAndTerms {
  details: string;
  /** The rest, shown after a tap on "Read More". */
  detailsOverflow: string;
  terms: string;
  termsOverflow: string;
}

/** Splits the program's text into details and terms, which are separated by "|". Cuts each after `maxChars`. */
export function parseDetailsAndTerms(
  description: string | null | undefined,
  { maxChars, defaultTerms = '' }: { maxChars: number; defaultTerms?: string },
): DetailsAndTerms {
  const [details, terms] = (description ?? '').split('|');
  return {
    details: details.slice(0, maxChars),
    detailsOverflow: details.slice(maxChars),
    terms: terms ? terms.slice(0, maxChars) : defaultTerms,
    termsOverflow: terms?.slice(maxChars) ?? '',
  };
}
