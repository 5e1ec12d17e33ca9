import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class PhoneFormatter {
  /** "(937) 555 0100", or as much of it as has been typed. No area code and no exchange begins with 0 or 1. */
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
