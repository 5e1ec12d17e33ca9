import { TestBed } from '@angular/core/testing';
import { ResponseCache } from '../api/response-cache.service';
import { CoreEnvironment } from '../settings/core-environment';
import { MissingCode } from '../shell/missing-code.service';
import { OrderSubmission } from './order-submission.service';

test.each([
  ['told on her own device', false, true, 'unclear'],
  ['no business of the next guest of a kiosk', true, false, 'free'],
])('after a log-out the outcome of an order is %s', (_, isKiosk, isTold, phase) => {
  CoreEnvironment.isKiosk = isKiosk;
  TestBed.configureTestingModule({ providers: [{ provide: MissingCode, useValue: { waitWhile: vi.fn() } }] });
  const submission = TestBed.inject(OrderSubmission);
  submission.begin('b1');
  expect(submission.isSameGuest()).toBe(true);
  TestBed.inject(ResponseCache).clear();
  submission.end('unclear');
  expect([submission.isSameGuest(), submission.phase()]).toEqual([isTold, phase]);
});

test.each([
  ['holds up the same bag, also after she has left the checkout', 'b1', 'unclear'],
  ['holds up no other', 'b2', 'free'],
])('an order that nobody knows of %s', (_, basketId, phase) => {
  TestBed.configureTestingModule({ providers: [{ provide: MissingCode, useValue: { waitWhile: vi.fn() } }] });
  const submission = TestBed.inject(OrderSubmission);
  submission.begin('b1');
  submission.end('unclear');
  submission.welcome(basketId);
  expect(submission.phase()).toBe(phase);
});
