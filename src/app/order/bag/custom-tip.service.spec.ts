import { TestBed } from '@angular/core/testing';
import { TipSelectorBase } from '../../../core/bag/tip-selector.base';
import { Answers, basketAt, facadeWith, refusal } from '../../../core/facade/facade-fixture';
import { Basket } from '../../../core/models/basket.model';
import { AppStateActionType as Type } from '../../../core/state/app-state';
import { CustomTipService } from './custom-tip.service';

const SETTINGS = {
  tipAmountDollars: [2, 4, 6],
  tipAmountPercents: [10, 15, 20],
  tipThreshold: 0,
  tipThresholdEnabled: true,
  tipIndexDefault: 1,
  autoFormatCurrencyInput: true,
};

/** Creates a basket whose tip the platform stores, unless it is 13. `sent` lists the requested amounts. */
function openBag(record: object, settings = {}, answers: Answers = {}) {
  const sent: number[] = [];
  const applyTip = (basket: Basket, tip: number) => {
    sent.push(tip);
    return tip === 13 ? refusal(202, 'No such tip.') : basketAt(101, { ...basket, tip });
  };
  const app = facadeWith({ applyTip, ...answers }, { ...SETTINGS, ...settings });
  const tips = TestBed.inject(CustomTipService);
  const change = async (data: object) => {
    app.dispatch(
      Type.SET_BASKET,
      basketAt(101, { allowstip: true, tip: 0, products: [{}], ...app.now().basket, ...data }),
    );
    await settled();
  };
  const start = async () => {
    await change(record);
    tips.watchBasket();
    await settled();
  };
  return { ...app, sent, tips, change, start };
}

const settled = () => new Promise((resolve) => setTimeout(resolve));

test.each([
  { bag: { subtotal: 25 }, tip: 3.75, index: 1 },
  { bag: { subtotal: 25, suggestedtippercentage: 20 }, tip: 5, index: 2 },
  { bag: { subtotal: 25, suggestedtippercentage: 18 }, tip: 3.75, index: 1 },
  { bag: { subtotal: 25 }, settings: { tipThresholdEnabled: false }, tip: 4, index: 1 },
  { bag: { subtotal: 25 }, settings: { tipThreshold: 30 }, tip: 4, index: 1 },
])('gives $tip by default for $bag $settings', async ({ bag, settings, tip, index }) => {
  const { start, now } = openBag(bag, settings);
  await start();
  expect(now()).toMatchObject({ tipIndex: index, defaultTip: true, basket: { tip } });
});

test.each([
  { choice: 'a percentage', choose: (tips: CustomTipService) => tips.setTipIndex(2, false), tip: 2, later: 2.47 },
  { choice: 'an amount', choose: (tips: CustomTipService) => tips.setTip(3, false), tip: 3, later: 3 },
  { choice: 'none', choose: (tips: CustomTipService) => tips.setTip(0, false), tip: 0, later: 0 },
])('keeps $choice that the guest chose', async ({ choose, tip, later }) => {
  const { start, change, tips, now } = openBag({ subtotal: 10 });
  await start();
  await choose(tips);
  expect(now().basket!.tip).toBe(tip);
  await change({ subtotal: 12.34 });
  await tips.applyDefaultTip();
  expect(now().basket!.tip).toBe(later);
});

test('after an order, the default tip can replace the guest’s choice', async () => {
  const { start, change, tips, now, dispatch } = openBag({ subtotal: 10 });
  await start();
  await tips.setTip(0, false);
  dispatch(Type.SET_BASKET, null);
  await tips.applyDefaultTip();
  await change({ subtotal: 20 });
  expect(now().basket!.tip).toBe(3);
});

test('the total counts as unfinished, and the tip has a row, until the default tip is there', async () => {
  let respond!: () => void;
  const getCMSVendorTips = () => new Promise((resolve) => (respond = () => resolve({ success: false })));
  const { start, change, tips, now } = openBag(
    { subtotal: 10 },
    { supportsDynamicCMSTips: true },
    { getCMSVendorTips },
  );
  const state = () => [now().basket!.tip, tips.isAdjusting(), tips.isAddingTip()];
  await start();
  expect(state()).toEqual([0, true, true]);
  respond();
  await settled();
  expect(state()).toEqual([1.5, false, false]);
  await tips.setTip(0, false);
  await change({ subtotal: 20 });
  expect(state()).toEqual([0, true, false]);
});

test.each([{ products: [] }, { allowstip: false }])(
  'a bag that is %o during a failed move keeps its tip',
  async (moved) => {
    let end!: (basket: Basket) => void;
    const validate = () => new Promise<Basket>((resolve) => (end = resolve));
    const { start, change, tips, now, actions } = openBag({ subtotal: 10 }, {}, { validate });
    await start();
    await tips.setTip(3, false);
    const { basket } = now();
    const underWay = actions.validateBasket();
    await change(moved);
    await change(basket!);
    end(basket!);
    await underWay;
    await settled();
    expect(now().basket!.tip).toBe(3);
  },
);

test('there is no tip for an empty bag, or at a restaurant without tips', async () => {
  const { start, change, sent, now } = openBag({ subtotal: 10, allowstip: false });
  await start();
  expect(sent).toEqual([]);
  await change({ allowstip: true });
  expect(now().basket!.tip).toBe(1.5);
  await change({ allowstip: false });
  expect(now()).toMatchObject({ tipIndex: 1, basket: { tip: 0 } });
  await change({ allowstip: true });
  expect(now().basket!.tip).toBe(1.5);
  await change({ subtotal: 0, products: [] });
  expect(now()).toMatchObject({ tipIndex: null, userTip: true, basket: { tip: 0 } });
});

test('reads typed digits as cents, and restores the last tip after a refused amount', async () => {
  const { start, change, now } = openBag({ subtotal: 10 });
  await start();
  const chooser = TestBed.runInInjectionContext(() => new (class extends TipSelectorBase {})());
  expect([chooser.tip(), chooser.other()]).toEqual([1.5, false]);

  await chooser.setOther(true);
  const type = (value: string) => chooser.formatInput({ target: { value } } as unknown as Event);
  type('0.0425');
  expect(chooser.otherTip()).toBe('4.25');
  await change({ subtotal: 20 });
  expect([chooser.tip(), chooser.other(), chooser.otherTip()]).toEqual([3, true, '4.25']);
  await chooser.applyTip();
  expect([now().basket!.tip, chooser.tip(), chooser.other()]).toEqual([4.25, 4.25, true]);

  type('13.00');
  await chooser.applyTip();
  expect([chooser.tip(), chooser.tipError()]).toEqual([4.25, 'Your tip has not changed. No such tip.']);
  await Promise.all([chooser.setValue('13'), chooser.setValue('5')]);
  expect([chooser.tip(), chooser.tipError()]).toEqual([5, '']);
});
