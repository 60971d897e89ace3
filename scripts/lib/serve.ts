import { BLUEPRINTS } from '@sandbox/platform/blueprints';
import { CAST, PASSCODE, PASSWORD } from '@sandbox/platform/cast';
import { startSandbox, type SandboxOptions } from '@sandbox/server';
import { exitWithError } from './commands';

export async function startSandboxOnPort(options: Omit<SandboxOptions, 'port'>) {
  const port = Number(process.env['PORT'] ?? 4200);
  try {
    return await startSandbox({ ...options, port });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    return exitWithError(`Port ${port} is taken: stop what uses it, or choose another with PORT=${port + 1}.`);
  }
}

export function printDemoInfo(origin: string): void {
  const logins = Object.values(CAST).map((person) => person.email);
  const others = Object.entries(BLUEPRINTS).filter(([name]) => name !== 'demo');
  console.log(
    [
      '',
      `Demo event   ${origin}/demo`,
      `Logins       ${logins.join(', ')}`,
      `Password     ${PASSWORD}`,
      `Passcode     ${PASSCODE}`,
      '',
      ...others.map(([name, { purpose }]) => `  ${`${origin}/${name}`.padEnd(38)}${purpose}`),
      '',
    ].join('\n'),
  );
}
