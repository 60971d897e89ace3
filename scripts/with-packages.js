// Runs a command once the packages match the lock file. Plain JavaScript for any Node from 20 on:
// the Node that the tools need is itself one of the packages.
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
  // Quiet, or npm warns for every tool that the system's Node is too old: they run on the one being installed.
  run('npm', ['ci', '--include=dev', '--loglevel=error']);
  writeFileSync(STAMP, lock);
}

const [command, ...args] = process.argv.slice(2);
run(command, args);
