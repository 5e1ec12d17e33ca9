import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { FakePlatform } from '../api/platform-fixture';
import { Login, SocialLoginRequest } from '../models/credential.model';
import { User } from '../models/user.model';
import { CoreEnvironment } from '../settings/core-environment';
import { appStateReducer } from '../state/app-state.reducer';
import { OloIDPService } from './olo-idp.service';

const ann = { authtoken: 'tok', firstname: 'Ann' };

function start() {
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE });
  const platform = new FakePlatform({
    'POST /users/authenticate': { user: ann },
    'POST /users': ann,
    'GET /users': ann,
  });
  TestBed.configureTestingModule({ providers: [platform.providers, provideStore({ appState: appStateReducer })] });
  return { platform, idp: TestBed.inject(OloIDPService) };
}

test('signs in with a password or with another account', async () => {
  const { platform, idp } = start();
  expect(await idp.login(new Login({ login: 'ann@example.com', password: 'secret' }))).toEqual(new User(ann));
  expect(await idp.getOrCreateFromSocial(new SocialLoginRequest({ provider: 'google' }))).toEqual(new User(ann));
  expect(platform.lines).toEqual(['POST /users/authenticate', 'POST /users/getorcreate', 'GET /users/tok']);
});

test('an empty phone number is not sent', async () => {
  const { platform, idp } = start();
  await idp.updateUser({ firstname: 'Ann', lastname: 'Lee', emailaddress: 'a@b.c', contactnumber: '' }, new User(ann));
  const body = { firstname: 'Ann', lastname: 'Lee', emailaddress: 'a@b.c' };
  expect(platform.sent).toEqual([{ line: 'PUT /users/tok', marks: '', body }]);
});

test('impossible calls are refused without a request', async () => {
  const { platform, idp } = start();
  await expect(idp.login({ login: 'ann' })).rejects.toMatchObject({ error: 'login must be instanceof Login' });
  await expect(idp.createUser({})).rejects.toMatchObject({ error: 'create must be instanceof SignUp' });
  await expect(idp.deleteUser()).rejects.toBe('No auth token found!');
  expect(platform.sent).toEqual([]);
});
