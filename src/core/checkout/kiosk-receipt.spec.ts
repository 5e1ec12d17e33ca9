import { Basket } from '../models/basket.model';
import { kioskReceipt } from './kiosk-receipt';

test('prints names as text, then all costs and the total', () => {
  const products = [{ id: 1, name: '<b>Fries</b> & Dip', totalcost: 4 }];
  const fees = [{ description: 'Bag "fee"', amount: 0.1 }];
  const receipt = kioskReceipt(new Basket({ products, subtotal: 4, fees, tip: 1, salestax: 0.3, total: 5.4 }));
  const paper = document.createElement('div');
  paper.innerHTML = receipt;
  expect(paper.querySelector('b')).toBeNull();
  expect([...paper.querySelectorAll('span, h4')].map(({ textContent }) => textContent)).toEqual([
    '<b>Fries</b> & Dip: 4.00',
    'SubTotal: 4.00',
    'Bag "fee": 0.10',
    'Tip: 1.00',
    'Tax: 0.30',
    'Total: 5.40',
  ]);
});
