// Installs the packages if they don't match the lock file, and then runs a command. Written in plain JavaScript for
// Node 20 or later, because the newer Node version that the tools need is itself one of the packages.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const STAMP = 'node_modules/.installed-lock';

function run(command, args) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
  if (status !== 0) process.exit(status ?? 1);
}

const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== lock) {
  console.log('Installing packages…');
  // Hides npm's warnings that the system's Node is too old for some tools. These tools run with the Node version that
  // is being installed.
  run('npm', ['ci', '--include=dev', '--loglevel=error']);
  writeFileSync(STAMP, lock);
}

const [command, ...args] = process.argv.slice(2);
run(command, args);
