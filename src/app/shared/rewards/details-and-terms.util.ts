export interface DetailsAndTerms {
  details: string;
  /** What is read after "Read More". */
  detailsOverflow: string;
  terms: string;
  termsOverflow: string;
}

/** The loyalty program writes details and terms as one text with a bar between them. A long part is cut after `maxChars`. */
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
