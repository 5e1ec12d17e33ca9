import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

export type Texts = (key: string, values?: object) => string;

/** Returns a function for translations: `private readonly text = texts('Common.Labels')`, then `text('Okay')`. */
export function texts(group?: string): Texts {
  const translate = inject(TranslateService);
  return (key, values) => translate.instant(group ? `${group}.${key}` : key, values);
}
