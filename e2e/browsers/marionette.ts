import { connect, type Socket } from 'node:net';

/** Firefox's names for the commands of Selenium that the tests use. */
const COMMANDS: Record<string, string> = {
  newSession: 'WebDriver:NewSession',
  quit: 'Marionette:Quit',
  setWindowRect: 'WebDriver:SetWindowRect',
  get: 'WebDriver:Navigate',
  executeScript: 'WebDriver:ExecuteScript',
  clickElement: 'WebDriver:ElementClick',
  clearElement: 'WebDriver:ElementClear',
  sendKeysToElement: 'WebDriver:ElementSendKeys',
  screenshot: 'WebDriver:TakeScreenshot',
};

interface Command {
  getName(): string;
  getParameters(): Record<string, unknown> & { id?: object };
}

/**
 * Sends Selenium's commands directly to Firefox, because Debian has no geckodriver. Wait for each response before the
 * next command. Playwright supports only its own Firefox:
 * https://github.com/microsoft/playwright-dotnet/issues/2201
 */
export function marionette(port: number) {
  const socket = connect(port, 'localhost');
  const messages = read(socket);
  const greeting = messages.next();
  const execute = async (command: Command): Promise<unknown> => {
    await greeting;
    const { id, ...parameters } = command.getParameters();
    const element = id && { id: Object.values(id)[0] };
    // Scripts have the rights of Firefox itself, because `clickAsScreenReader` needs them.
    const all = { ...parameters, ...element, sandbox: 'system' };
    const message = JSON.stringify([0, 1, COMMANDS[command.getName()], all]);
    socket.write(`${Buffer.byteLength(message)}:${message}`);
    const { value } = await messages.next();
    const [, , failure, result] = value;
    if (failure) throw new Error(failure.message);
    return 'value' in result ? result.value : result;
  };
  return { execute };
}

/** Yields the messages of Firefox. Each one begins with its length. */
async function* read(socket: Socket): AsyncGenerator {
  let received = Buffer.alloc(0);
  for await (const part of socket) {
    received = Buffer.concat([received, part]);
    const start = received.indexOf(':') + 1;
    const end = start + Number(received.subarray(0, start - 1));
    if (!start || received.length < end) continue;
    yield JSON.parse(String(received.subarray(start, end)));
    received = received.subarray(end);
  }
}
