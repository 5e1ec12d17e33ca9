import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { CoreEnvironment } from '../settings/core-environment';
import { DefaultTranslations } from './default-translations';
import { SpareTranslations } from './spare-translations';

test('texts are looked up in both parts of the built-in table, with the name of the brand and the given values', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ fallbackLang: 'en' })] });
  CoreEnvironment.vendorName = "Mapley's";
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  translate.setTranslation('en', SpareTranslations, true);
  expect(translate.instant('Common.Labels.download_app_header')).toBe("Download the Mapley's App");
  expect(translate.instant('Error.item_unavailable.mobile_desc', { invalids: 'Fries' })).toMatch(/basket Fries$/);
  expect(translate.instant('Update Now')).toBe('Update Now');
});
