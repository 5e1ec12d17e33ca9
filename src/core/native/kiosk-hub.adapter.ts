const HUB = 'http://localhost:7000/KioskHardwareHub';
const END = '\x1e';
/** The SignalR message types that are used here. */
const INVOCATION = 1;
const COMPLETION = 3;

interface HubMessage {
  type?: number;
  invocationId?: string;
  result?: unknown;
  error?: string;
}

/**
 * A connection to the printer service on the kiosk. Uses SignalR with JSON messages and long polling. `fetch` is used
 * because the app's HTTP client would add headers for the platform.
 */
export class KioskHub {
  private invocations = 0;

  private constructor(private readonly address: string) {}

  static async connect(): Promise<KioskHub> {
    const { connectionToken } = await (await request(`${HUB}/negotiate?negotiateVersion=1`, 'POST')).json();
    const hub = new KioskHub(`${HUB}?id=${encodeURIComponent(connectionToken)}`);
    await hub.poll(); // the first poll only opens the connection
    await hub.send({ protocol: 'json', version: 1 });
    const [greeting] = await hub.poll();
    if (greeting?.error) throw new Error(greeting.error);
    return hub;
  }

  /** Calls a method of the hub and returns its result. */
  async invoke(target: string, ...args: string[]): Promise<unknown> {
    const invocationId = String(this.invocations++);
    await this.send({ type: INVOCATION, invocationId, target, arguments: args });
    for (let polls = 0; polls < 10; polls++) {
      const answer = (await this.poll()).find(
        (message) => message.type === COMPLETION && message.invocationId === invocationId,
      );
      if (answer?.error) throw new Error(answer.error);
      if (answer) return answer.result;
    }
    throw new Error('The hub does not answer.');
  }

  async close(): Promise<void> {
    await request(this.address, 'DELETE');
  }

  private async send(message: object): Promise<void> {
    await request(this.address, 'POST', JSON.stringify(message) + END);
  }

  private async poll(): Promise<HubMessage[]> {
    const text = await (await request(this.address, 'GET')).text();
    return text
      .split(END)
      .filter(Boolean)
      .map((message) => JSON.parse(message));
  }
}

async function request(address: string, method: string, body?: string): Promise<Response> {
  const response = await fetch(address, { method, body });
  if (!response.ok) throw new Error(`The hub answered with ${response.status}.`);
  return response;
}
