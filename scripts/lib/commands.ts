import { spawn } from 'node:child_process';

export function fail(message: string): never {
  console.error(message);
  process.exit(1);
}

/** Resolves to whether the command succeeded. */
export function succeeds(command: string, ...args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    spawn(command, args, { stdio: 'inherit', shell: process.platform === 'win32' })
      .on('error', (error) => {
        console.error(error.message);
        resolve(false);
      })
      .on('exit', (code) => resolve(code === 0));
  });
}

/** Runs one named step and ends the process when it fails. */
export async function step(name: string, command: string, ...args: string[]): Promise<void> {
  const started = Date.now();
  if (!(await succeeds(command, ...args))) fail(`✗ ${name}`);
  console.log(`✓ ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
}
