import AES from 'crypto-js/aes';
import Utf8 from 'crypto-js/enc-utf8';

/** Returns Base64 text in OpenSSL's salted format. It differs each time. */
export function encryptWithPassphrase(text: string, passphrase: string): string {
  return AES.encrypt(text, passphrase).toString();
}

/** If the text is damaged or has another passphrase, returns `undefined` or, by chance, a wrong text. */
export function decryptWithPassphrase(encrypted: string, passphrase: string): string | undefined {
  try {
    return AES.decrypt(encrypted, passphrase).toString(Utf8) || undefined;
  } catch {
    return undefined;
  }
}
