import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { facadeWith, member, offline } from '../../core/facade/facade-fixture';
import { StoreLoaderService } from '../../core/facade/store-loader.service';
import { OnDemand } from '../../core/shell/on-demand.service';
import { RemoteConfigService } from '../../core/shell/remote-config.service';
import { changeSettings } from '../settings/environment';
import { ProfileWatcher } from './profile-watcher.service';

const complete = { zipCode: '45402', phone: '9375550100', termsAcceptDate: '2026-01-01T00:00:00Z' };

test.each([
  ['isn’t asked if the profile was completed on another device', member(complete), 0],
  ['is asked if the profile is incomplete', member(), 1],
  ['isn’t asked without a connection', offline(), 0],
])('a stored member %s', async (_, answer, questions) => {
  changeSettings({ requireCompleteProfile: true });
  const ask = vi.fn(async () => ({ ProfilePrompt: StoreLoaderService }));
  TestBed.configureTestingModule({
    providers: [
      { provide: OnDemand, useValue: { fetch: ask } },
      { provide: RemoteConfigService, useValue: { termsDates: of('') } },
    ],
  });
  const { dispatch } = facadeWith({ getUser: answer });
  dispatch('AUTHENTICATE_OAUTH', { token: 'tk' });
  dispatch('AUTHENTICATE', member());
  const loader = TestBed.inject(StoreLoaderService);
  await loader.load();
  TestBed.inject(ProfileWatcher).start();
  expect(ask).not.toHaveBeenCalled();
  await loader.waitUntilCurrent();
  expect(ask).toHaveBeenCalledTimes(questions);
});
