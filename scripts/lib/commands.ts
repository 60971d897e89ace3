import { spawn } from 'node:child_process';

export function exitWithError(message: string): never {
  console.error(message);
  process.exit(1);
}

/** Resolves to whether the command succeeded. */
export function runCommand(command: string, ...args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    spawn(command, args, { stdio: 'inherit', shell: process.platform === 'win32' })
      .on('error', (error) => {
        console.error(error.message);
        resolve(false);
      })
      .on('exit', (code) => resolve(code === 0));
  });
}

/** Runs a command and prints its result under the given name. Resolves to whether the command succeeded. */
export async function tryStep(name: string, command: string, ...args: string[]): Promise<boolean> {
  const started = Date.now();
  const succeeded = await runCommand(command, ...args);
  console.log(`${succeeded ? '✓' : '✗'} ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
  return succeeded;
}

/** Like `tryStep`, but a failure ends the process. */
export async function runStep(name: string, command: string, ...args: string[]): Promise<void> {
  if (!(await tryStep(name, command, ...args))) process.exit(1);
}
