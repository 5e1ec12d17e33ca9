import { TestBed } from '@angular/core/testing';
import { CoreEnvironment } from '../settings/core-environment';
import { HimService } from './him.service';

const END = '\x1e';

describe('HimService', () => {
  /** Simulates the hub. `sent` contains the messages to it, `polls` its responses to the long polls. */
  function fakeHub(polls: string[]) {
    const sent: unknown[] = [];
    const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, { method, body } = {}) => {
      if (String(address).includes('/negotiate')) return Response.json({ connectionToken: 'a+b' });
      expect(address).toBe('http://localhost:7000/KioskHardwareHub?id=a%2Bb');
      if (method === 'POST') sent.push(JSON.parse(String(body).slice(0, -1)));
      return new Response(method === 'GET' ? polls.shift() : '');
    });
    return { sent, fetched };
  }

  beforeEach(() => Object.assign(CoreEnvironment, { isKiosk: true, supportsHIM: true }));

  test('prints a receipt and closes the connection', async () => {
    const ping = JSON.stringify({ type: 6 }) + END;
    const answer = JSON.stringify({ type: 3, invocationId: '0', result: 'printed' }) + END;
    const { sent, fetched } = fakeHub(['', `{}${END}`, ping, ping + answer]);

    await TestBed.inject(HimService).executePrint('<h2>Total</h2>');

    expect(sent).toEqual([
      { protocol: 'json', version: 1 },
      { type: 1, invocationId: '0', target: 'PrintHtml', arguments: ['Posiflex7600', '<h2>Total</h2>'] },
    ]);
    expect(fetched.mock.lastCall?.[1]?.method).toBe('DELETE');
  });

  test('connects only if the kiosk has a hub, and ignores a failure', async () => {
    const fetched = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('refused'));
    await TestBed.inject(HimService).executePrint('');
    expect(fetched).toHaveBeenCalledOnce();

    CoreEnvironment.supportsHIM = false;
    await TestBed.inject(HimService).executePrint('');
    expect(fetched).toHaveBeenCalledOnce();
  });
});
