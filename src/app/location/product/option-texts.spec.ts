import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { DefaultTranslations } from '../../../core/i18n/default-translations';
import { MetadataEntry } from '../../../core/models/metadata.model';
import { limitNote } from '../../../core/product/limit-note';
import { ModifierFormValue, OptionFormGroup, OptionFormValue } from '../../../core/product/product-form-groups';
import { CustomPdpService } from './custom-pdp.service';
import { GroupView, groupView } from './group-view';
import { NestedSubLabelPipe } from './nested-sub-label.pipe';

const group = (options: Partial<OptionFormValue>[], limits: Partial<ModifierFormValue> = {}) =>
  ({
    metadata: [],
    ...limits,
    options: options.map((option) => ({ selected: !!option.quantity, quantity: 0, modifiers: [], ...option })),
  }) as unknown as ModifierFormValue;

test('shows price and calories of an option', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const translate = TestBed.inject(TranslateService);
  translate.setTranslation('en', DefaultTranslations);
  translate.use('en');
  const service = TestBed.inject(CustomPdpService);
  const text = (value: object) => service.customGetSubLabel({ value } as OptionFormGroup);
  expect(text({ cost: 1.5, basecalories: 250 })).toBe('+$1.50, adds 250 Cal.');
  expect(text({ cost: -0.5 })).toBe('-$0.50');
  expect(text({ cost: 0, basecalories: 120, maxcalories: 300 })).toBe('adds 120 - 300 cal.');
  expect(text({ cost: 0 })).toBe('');
});

test('a card shows the options that are selected behind it, at any depth', () => {
  const pipe = new NestedSubLabelPipe();
  const sweetness = group([{ name: 'Sweet', quantity: 1, cost: -1 }]);
  const prep = { ...group([{ name: 'Ice', quantity: 1 }]), hidden: true };
  const drinks = group([
    { name: 'Tea', quantity: 1, cost: 1.5, modifiers: [sweetness, prep] },
    { name: 'Cola', quantity: 2 },
    { name: 'Water' },
  ]);
  expect(pipe.transform(drinks)).toBe('Tea (+1.50) Sweet (-1.00), Cola (2)');
  expect(pipe.transform(drinks, true)).toBe('Tea Sweet, Cola (2)');
  expect(pipe.transform(drinks.options[0])).toBe('Sweet (-1.00)');
  expect(pipe.transform(drinks.options[2])).toBe('');
});

test.each([
  ['nothing while there is room', [1, 0, 0], { maxselects: 2 }, ''],
  ['why a third is refused', [1, 1, 0], { maxselects: 2 }, "That's all 2. Take one off to change."],
  ['how many are missing', [1, 0, 0], { minselects: 2, maxselects: 2 }, 'Choose 1 more'],
  [
    'how much is missing',
    [1, 0, 0],
    { mandatory: true, supportschoicequantities: 1, minaggregatequantity: 3 },
    'Choose 2 more',
  ],
  ['the most of one', [5, 0, 0], { supportschoicequantities: 1, maxchoicequantity: 5 }, '5 is the most of A.'],
  ['the most of all', [5, 5, 0], { supportschoicequantities: 1, maxaggregatequantity: 10 }, '10 is the most in all.'],
])('a group shows %s', (_, quantities, limits, note) => {
  const options = quantities.map((quantity, place) => ({ name: 'ABC'[place], quantity }));
  expect(limitNote(group(options, limits))).toBe(note);
});

test.each<[Record<string, string>, GroupView]>([
  [{ 'group-top': 'true', 'pill-layout': 'true' }, 'sizes'],
  [{ 'group-top': 'true', layout: 'render-children-modal' }, 'none'],
  [{ layout: 'render-children-modal' }, 'group'],
  [{ layout: 'render-children-modal', display: 'hidden' }, 'cards'],
  [{ layout: 'render-children-modal', display: 'super-hidden' }, 'amounts'],
  [{ layout: 'render-nested-options-as-sibling' }, 'siblings'],
  [{ display: 'hidden' }, 'cards'],
  [{}, 'cards'],
])('a group with %o is shown as %s', (marks, view) => {
  const metadata = Object.entries(marks).map(([key, value]) => new MetadataEntry({ key, value }));
  expect(groupView({ metadata })).toBe(view);
});
