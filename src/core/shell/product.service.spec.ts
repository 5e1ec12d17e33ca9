import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { DefaultTranslations } from '../i18n/default-translations';
import { BasketProduct } from '../models/basket-product.model';
import { MetadataEntry } from '../models/metadata.model';
import { ProductService } from './product.service';

function setUp(): ProductService {
  TestBed.configureTestingModule({ providers: [provideTranslateService({ fallbackLang: 'en' })] });
  TestBed.inject(TranslateService).setTranslation('en', DefaultTranslations);
  return TestBed.inject(ProductService);
}

test.each([
  [{ basecalories: 120 }, '+120 cal.', 'adds 120 Cal.'],
  [{ basecalories: 100, maxcalories: 250 }, '+100 - 250 cal.', 'adds 100 - 250 cal.'],
  [{ basecalories: -30 }, '-30 cal.', 'removes 30 Cal.'],
  [{ basecalories: 0 }, undefined, undefined],
])('%j is shown as "%s" and "%s"', (value, short, long) => {
  const service = setUp();
  expect(service.getSubLabel({ value }, false, true)).toBe(short);
  expect(service.getSubLabel({ value })).toBe(long);
});

test('counts the calories of selected nested options, except those in a separate modal', () => {
  const options = [{ basecalories: 30, selected: true }, { basecalories: 500 }];
  const modal = [new MetadataEntry({ key: 'layout', value: 'render-children-modal' })];
  const value = { basecalories: 120, modifiers: [{ options }, { options, metadata: modal }] };
  expect(setUp().getSubLabel({ value }, true)).toBe('adds 150 cal.');
});

test('finds a sent line in the basket by its choices', () => {
  const line = (id: number, choices: object[]) => new BasketProduct({ id, productId: 5, quantity: 1, choices });
  const lines = [
    line(1, [{ choiceid: 7, quantity: 1, name: 'Cheese' }]),
    line(2, [{ choiceid: 8, quantity: 1 }]),
    line(3, [{ choiceid: 7, quantity: 1 }, { choiceid: 8 }]),
  ];
  const service = setUp();
  const find = (choices?: object[]) => service.findProduct({ productid: 5, quantity: 1, choices }, lines)?.id;
  expect(find([{ choiceid: 8 }])).toBe(2);
  expect(find([{ choiceid: 7, quantity: 1 }])).toBe(3);
  expect(find([{ choiceid: 9 }])).toBeUndefined();
});
