import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeWith, refusal, restaurant } from '../../../core/facade/facade-fixture';
import { Product } from '../../../core/models/product.model';
import { EventStateActions } from '../../../core/state/event-state-actions.service';
import { screenOf } from '../../../core/util/screen-fixture';
import { SavedProductService } from '../../shared/saved-products/saved-product.service';
import { CustomPdpFavoriteComponent } from './custom-pdp-favorite.component';

test('ignores a second tap on the heart, and shows a refusal', async () => {
  let refuse!: (failure: unknown) => void;
  const saveProduct = vi.fn(() => new Promise((_, reject) => (refuse = reject)));
  const savedProducts = { getSavedProducts: () => of([]), getSelectedProduct: async () => null, saveProduct };
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: SavedProductService, useValue: savedProducts }],
  });
  const { now } = facadeWith();
  const report = vi.spyOn(TestBed.inject(EventStateActions), 'genericEvent');
  const inputs = {
    product: new Product({ id: 1, name: 'Classic' }),
    form: { productFormGroup: { value: { modifiers: [] } } },
    location: restaurant(101),
  };
  const bindings = Object.entries(inputs).map(([name, value]) => inputBinding(name, () => value));
  const { tap, settle } = screenOf(TestBed.createComponent(CustomPdpFavoriteComponent, { bindings }));
  await settle();
  await tap('Save product');
  await tap('Save product');
  expect(saveProduct).toHaveBeenCalledOnce();
  expect(report).toHaveBeenCalledOnce();
  refuse(refusal(1, 'The list is full.'));
  await vi.waitFor(() => expect(now().alertContent?.description).toEqual(['The list is full.']));
});
