import { TestBed } from '@angular/core/testing';
import { facadeWith, member } from '../../../core/facade/facade-fixture';
import { GlobalModalService } from '../../../core/shell/global-modal.service';
import { AppStateActionType as Type } from '../../../core/state/app-state';
import { CustomAnalyticsService } from '../../analytics/custom-analytics.service';
import { CompleteProfileModes as Modes } from './complete-profile-modes';
import { ProfilePrompt } from './profile-prompt.service';

test('a sign-up is reported once, although the dialog opens again at each start', () => {
  const signUpSocialAccounts = vi.fn();
  const addModal = vi.fn();
  for (const userId of ['noa', 'noa', 'eve']) {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({
      providers: [
        { provide: GlobalModalService, useValue: { isModalAlreadyQueued: () => false, addModal } },
        { provide: CustomAnalyticsService, useValue: { signUpSocialAccounts } },
      ],
    });
    facadeWith().dispatch(Type.AUTHENTICATE, member({ userId }));
    TestBed.inject(ProfilePrompt).open(Modes.ZIPCODE);
  }
  expect(addModal).toHaveBeenCalledTimes(3);
  expect(signUpSocialAccounts).toHaveBeenCalledTimes(2);
});
