/** Names of fields, headers and parameters that give access to an account or a card. */
const CREDENTIALS = /token|password|secret|authorization|cookie|cvv|card_?number/i;

export function isCredential(name: string): boolean {
  return CREDENTIALS.test(name);
}

/** Whether the value must not be in log lines and URLs, because it is a credential or an e-mail address. */
export function isSecret(name: string): boolean {
  return isCredential(name) || /e-?mail/i.test(name);
}

/** Shortens URLs in a text to their paths, and masks the token after "/users/" in them. Also masks e-mail addresses. */
export function withoutAddresses(text: string): string {
  return text
    .replace(/https?:\/\/[^\s/?#]+([^\s?#]*)\S*/g, (_, path: string) => path.replace(/(\/users\/)[^/:]+/, '$1***'))
    .replace(/[^\s"'<>(),:;]+@[^\s"'<>(),:;]+/g, '***');
}

/** Returns a copy without passwords, tokens, e-mail addresses and full URLs. */
export function withoutSecrets(value: unknown): unknown {
  const clean = (name: string, part: unknown) => {
    if (isSecret(name)) return '***';
    return typeof part === 'string' ? withoutAddresses(part) : part;
  };
  const text = JSON.stringify(value, clean);
  return text && JSON.parse(text);
}
