import AES from 'crypto-js/aes';
import Utf8 from 'crypto-js/enc-utf8';

/** Base64 text in OpenSSL's salted form, which differs each time. */
export function encryptWithPassphrase(text: string, passphrase: string): string {
  return AES.encrypt(text, passphrase).toString();
}

/** Nothing for a text that is damaged or was encrypted under another pass phrase. */
export function decryptWithPassphrase(encrypted: string, passphrase: string): string | undefined {
  try {
    return AES.decrypt(encrypted, passphrase).toString(Utf8) || undefined;
  } catch {
    return undefined;
  }
}
