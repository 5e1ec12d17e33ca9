import { vi } from 'vitest';
import { CoreEnvironment } from '../settings/core-environment';
import { Logger } from './logger.service';

test('only the levels of the setting print, objects as objects', () => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const logger = new Logger('Basket');

  CoreEnvironment.loggerLevels = undefined;
  logger.fatal('too early');
  CoreEnvironment.loggerLevels = ['error', 'fatal'];
  logger.log('quiet');
  logger.error('Broken', { num: 1 });
  expect(log).not.toHaveBeenCalled();
  expect(error).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(/^%c ERROR %c \[Basket\] - \w{3} \w{3} \d\d \d{4} \d\d:\d\d:\d\d GMT.* \n %cBroken$/),
    'color:lightred;',
    'color:darkcyan;',
    'color:lightred;',
    { num: 1 },
  );

  CoreEnvironment.loggerLevels = ['all'];
  logger.debug('now');
  expect(log).toHaveBeenCalledOnce();
});
