/*
 * Turns each call into one console line with level, name and time, followed by the values. The
 * public methods for the levels only pass their level to `print`, which checks the setting, looks
 * up the console method and colour, and sends texts and failures through functions that shorten
 * them. The setting is read at each call, so a change also applies to existing loggers.
 */
import { CoreEnvironment } from '../settings/core-environment';
import { failureRecord, isFailure } from './failure-record';
import { withoutAddresses } from './secrets';

type Channel = 'log' | 'info' | 'trace' | 'warn' | 'error';

/**
 * The keys are the names that `loggerLevels` can contain. The console has no `fatal`, so that
 * level shares `error`.
 */
const LEVELS = {
  log: { channel: 'log', colour: 'green' },
  info: { channel: 'info', colour: 'green' },
  trace: { channel: 'trace', colour: 'green' },
  debug: { channel: 'log', colour: 'magenta' },
  warn: { channel: 'warn', colour: 'darkyellow' },
  error: { channel: 'error', colour: 'lightred' },
  fatal: { channel: 'error', colour: 'lightred' },
} satisfies Record<string, { channel: Channel; colour: string }>;

/**
 * Prints to the console. Each class creates its own logger with its name. The setting `loggerLevels` selects what is
 * printed. Pass the failure itself: its full URLs, tokens and header values are not printed.
 */
export class Logger {
  constructor(readonly name = 'Logger') {}

  log(message: unknown, ...values: unknown[]): void {
    this.print('log', message, values);
  }

  info(message: unknown, ...values: unknown[]): void {
    this.print('info', message, values);
  }

  trace(message: unknown, ...values: unknown[]): void {
    this.print('trace', message, values);
  }

  debug(message: unknown, ...values: unknown[]): void {
    this.print('debug', message, values);
  }

  warn(message: unknown, ...values: unknown[]): void {
    this.print('warn', message, values);
  }

  error(message: unknown, ...values: unknown[]): void {
    this.print('error', message, values);
  }

  fatal(message: unknown, ...values: unknown[]): void {
    this.print('fatal', message, values);
  }

  logToApi(message: unknown, ...values: unknown[]): void {
    // Depends on its own switch and ignores `loggerLevels`. The message goes through `printable`
    // as well, so it can be a failure.
    if (CoreEnvironment.logToApiEnabled) console.log('Logging to API:', ...[message, ...values].map(printable));
  }

  private print(level: keyof typeof LEVELS, message: unknown, values: unknown[]): void {
    const enabled = CoreEnvironment.loggerLevels;
    // A missing setting fails both checks, so nothing is printed until the settings are there.
    if (!enabled?.includes('all') && !enabled?.includes(level)) return;
    const { channel, colour } = LEVELS[level];
    const now = new Date();
    // The console gives each `%c` the next argument as its style, so the three colours must come
    // first and in this order. The message becomes text, so an object is only readable if it is
    // passed as a further value.
    console[channel](
      `%c ${level.toUpperCase()} %c [${this.name}] - ${now.toDateString()} ${now.toTimeString()} \n %c${withoutAddresses(String(message))}`,
      `color:${colour};`,
      'color:darkcyan;',
      `color:${colour};`,
      ...values.map(printable),
    );
  }
}

/** Never throws, whatever the value is. */
function printable(value: unknown): unknown {
  if (typeof value === 'string') return withoutAddresses(value);
  try {
    // Other objects are returned themselves, so the console can still expand them.
    return isFailure(value) ? failureRecord(value) : value;
  } catch {
    // Loggers are often called while a failure is handled, and an exception here would take its
    // place.
    return 'A failure that cannot be written down';
  }
}
