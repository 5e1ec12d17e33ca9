import { TestBed } from '@angular/core/testing';
import { TranslateService, provideTranslateService } from '@ngx-translate/core';
import { CoreEnvironment } from '../settings/core-environment';
import { DefaultTranslations } from './default-translations';

test("finds texts, also those loaded later, and inserts the brand's name and the given values", async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ fallbackLang: 'en' })] });
  CoreEnvironment.vendorName = "Mapley's";
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  expect(translate.instant('Error.item_unavailable.mobile_desc', { invalids: 'Fries' })).toMatch(/basket Fries$/);
  expect(translate.instant('Update Now')).toBe('Update Now');

  await import('./other-brands-translations');
  expect(translate.instant('Common.Labels.download_app_header')).toBe("Download the Mapley's App");
  expect(translate.instant('Order.handoff_options.takeout')).toBe('Takeout');
});
