import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { GorvelAdmin } from './gorvel-admin.service';
import { GorvelCMSService } from './gorvel-cms.service';
import { FakeAnswer, FakePlatform } from './platform-fixture';

function start(answers: Record<string, FakeAnswer>) {
  const names = { states: { AL: 'Alabama' }, provinces: { BC: 'British Columbia' } };
  Object.assign(CoreEnvironment, { apiBaseUrl: FakePlatform.BASE, gorvelCMSClient: 'Mapleys' }, names);
  const platform = new FakePlatform(answers);
  TestBed.configureTestingModule({ providers: platform.providers });
  return { platform, cms: TestBed.inject(GorvelCMSService), admin: TestBed.inject(GorvelAdmin) };
}

test('requests content types with the brand’s name', async () => {
  const { platform, cms, admin } = start({ 'GET /content/type/MapleysOption/list': { content: [{ name: 'a' }] } });
  await cms.getCMSModal('universal-modal');
  await cms.getContentImageCMS();
  expect(await firstValueFrom(admin.getOptions())).toEqual([{ name: 'a' }]);
  expect(platform.sent.map(({ line, marks }) => `${line} ${marks}`.trim())).toEqual([
    'GET /content/type/MapleysContentModal/ref/universal-modal ttl=600 transformer=cmsData',
    'GET /content/type/MapleysContentImage/list?showAll=true',
    'GET /content/type/MapleysOption/list ttl=600',
  ]);
});

test('adds the names of states and provinces', async () => {
  const { cms } = start({ 'GET /extras': { data: [{ name: 'BC' }, { name: 'AL' }, { name: 'XX' }] } });
  const names = (await cms.getStates()).map(({ displayName }) => displayName);
  expect(names).toEqual(['British Columbia', 'Alabama', undefined]);
});

test('rejects with a text for guests if the options can’t be loaded', async () => {
  const print = vi.spyOn(console, 'error').mockReturnValue();
  CoreEnvironment.loggerLevels = ['error'];
  const { admin } = start({ 'GET /content': 500 });
  await expect(firstValueFrom(admin.getOptions())).rejects.toBe('An error occurred. Please try again later.');
  expect(JSON.stringify(print.mock.calls)).toContain('The options could not be read');
});
