import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class PhoneFormatter {
  /**
   * Returns "(937) 555 0100", or the part that was typed. Removes 0 or 1 at the start of area code and exchange, where
   * they are invalid.
   */
  format(text?: string | null): string | undefined {
    if (!text) return undefined;
    const digits = text
      .replace(/\D/g, '')
      .replace(/^[01]/, '')
      .replace(/^(\d{3})[01]/, '$1');
    return digits
      .replace(/^(\d{3})(?=\d)/, '($1) ')
      .replace(/^(.{9})(?=.)/, '$1 ')
      .slice(0, 14);
  }
}
