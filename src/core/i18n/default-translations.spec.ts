import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { CoreEnvironment } from '../settings/core-environment';
import { DefaultTranslations, addTexts } from './default-translations';
import './spare-translations';

test("finds built-in and added texts, and inserts the brand's name and the given values", () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ fallbackLang: 'en' })] });
  CoreEnvironment.vendorName = "Mapley's";
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  expect(translate.instant('Common.Labels.download_app_header')).toBe("Download the Mapley's App");
  expect(translate.instant('Error.item_unavailable.mobile_desc', { invalids: 'Fries' })).toMatch(/basket Fries$/);
  expect(translate.instant('Update Now')).toBe('Update Now');

  addTexts({ Order: { from_a_later_page: 'Added while the app runs' } });
  expect(translate.instant('Order.from_a_later_page')).toBe('Added while the app runs');
  expect(translate.instant('Order.handoff_options.takeout')).toBe('Takeout');
});
