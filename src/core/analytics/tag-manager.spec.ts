import { Subject } from 'rxjs';
import { CoreEnvironment } from '../settings/core-environment';
import { startTagManager } from './tag-manager';

test.each(['/oauth/callback?code=s3cret&state=1', '/account#id_token=t0ken'])(
  'the tag manager, which reads the address by itself, waits until %s has gone',
  (address) => {
    Object.assign(CoreEnvironment, { tagManagerIds: ['GTM-1'] });
    const events = new Subject<never>();
    const loadScript = vi.fn();
    const goTo = (url: string) => {
      history.replaceState(null, '', url);
      events.next(undefined as never);
    };
    goTo(address);
    startTagManager({ scripts: {}, loadScript }, { events });
    expect(loadScript).not.toHaveBeenCalled();
    goTo('/menu#content');
    goTo('/order/my-bag');
    expect(loadScript).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('?id=GTM-1'));
  },
);
