import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { MissingCode } from './missing-code.service';

test('a reload loses entries only if their fields are visible', async () => {
  const ask = vi.fn().mockResolvedValue(true);
  vi.stubGlobal('recoverFile', ask);
  const missingCode = TestBed.inject(MissingCode);
  document.body.innerHTML = '<input name="first" value="Ann" /><input name="last" /><input inputmode="search" />';
  const [first, last, search] = document.querySelectorAll('input');
  const hasEntries = async () => {
    await missingCode.answer(Object.assign(new Error(), { name: 'MissingFile' }));
    return ask.mock.lastCall?.[1].hasEntries;
  };
  const type = (field: HTMLInputElement) => {
    field.value = 'Lee';
    field.dispatchEvent(new Event('input', { bubbles: true }));
  };
  vi.spyOn(first, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList);
  const isSeen = vi.spyOn(last, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList);
  type(search);
  expect(await hasEntries()).toBe(false);
  type(last);
  expect(await hasEntries()).toBe(true);
  isSeen.mockReturnValue([] as unknown as DOMRectList);
  expect(await hasEntries()).toBe(false);
});
