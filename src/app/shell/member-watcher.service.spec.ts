import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../../core/facade/facade-fixture';
import { FederationProvider } from '../../core/models/federation-provider';
import { EventStateActions } from '../../core/state/event-state-actions.service';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions.service';
import { MemberWatcher } from './member-watcher.service';

test('reports a social sign-in once, but not at the next start or when the profile is reloaded', () => {
  const { dispatch } = facadeWith();
  const reports = vi.spyOn(TestBed.inject(EventStateActions), 'accountLogin');
  TestBed.inject(LocalAppStateActions).setFederatedProvider(FederationProvider.SignInWithApple);
  dispatch('AUTHENTICATE', member());
  TestBed.inject(MemberWatcher).start();
  dispatch('AUTHENTICATE', member());
  expect(reports).not.toHaveBeenCalled();

  dispatch('AUTHENTICATE', null);
  dispatch('AUTHENTICATE', member());
  dispatch('AUTHENTICATE', member());
  expect(reports).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: 'Apple', success: true }));
});
