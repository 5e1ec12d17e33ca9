/** A separate platform for one test file. Set its URL in the settings, and stop it at the end. */
export interface TestPlatform {
  /** The URL without a path, such as `http://localhost:41234`. */
  root: string;
  /** Calls a test tool of the platform, such as `next?on=validate&num=206`. */
  demo<T>(tool: string): Promise<T>;
  stop(): void;
}

/** The parts of Node that are used here. Node's own types would change the type of timers in all other tests. */
interface NodeProcess {
  execPath: string;
  env: Record<string, string | undefined>;
}
interface Child {
  stdout: { on(event: 'data', listener: (text: unknown) => void): void };
  on(event: 'exit', listener: () => void): void;
  kill(): void;
}
interface ChildProcess {
  spawn(command: string, args: string[], options: object): Child;
}

export async function startPlatform(): Promise<TestPlatform> {
  const { process } = globalThis as unknown as { process: NodeProcess };
  const { spawn } = (await import('node:child_process' as string)) as ChildProcess;
  const server = spawn(process.execPath, ['--import', 'tsx', 'platform/server.ts'], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const root = await new Promise<string>((resolve, reject) => {
    server.stdout.on('data', (text) => {
      const [address] = /http:\/\/[^/\s]+/.exec(String(text)) ?? [];
      if (address) resolve(address);
    });
    server.on('exit', () => reject(new Error('The platform server did not start.')));
  });
  return {
    root,
    demo: async <T>(tool: string) => (await fetch(`${root}/demo/${tool}`)).json() as Promise<T>,
    stop: () => server.kill(),
  };
}
