import { PendingTasks } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { FirstPage } from './first-page.service';

async function open() {
  vi.useFakeTimers();
  let isThere = false;
  void TestBed.inject(FirstPage).isThere.then(() => (isThere = true));
  const answer = TestBed.inject(PendingTasks).add();
  await TestBed.inject(Router).navigateByUrl('/');
  const wait = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    return isThere;
  };
  return { answer, wait };
}

test('resolves half a second after the last response for the first page', async () => {
  const { answer, wait } = await open();
  expect(await wait(5000)).toBe(false);
  answer();
  expect(await wait(100)).toBe(false);
  expect(await wait(500)).toBe(true);
});

test('resolves soon after the first touch, which may have to be reported, but must not be delayed', async () => {
  const { wait } = await open();
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(await wait(100)).toBe(false);
  expect(await wait(200)).toBe(true);
});
