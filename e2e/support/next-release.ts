import { execFileSync } from 'node:child_process';
import { cpSync, globSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';

const HASH = /-([\w-]{8})\.(js|css)$/;

/** Simulates the next release: copies a build, and gives all scripts and style sheets new names. */
export function makeNextRelease(from: string, to: string): void {
  rmSync(to, { recursive: true, force: true });
  cpSync(from, to, { recursive: true });
  const renamed = new Map(
    globSync(`${to}/*.{js,css}`)
      .map((path) => basename(path))
      .filter((name) => HASH.test(name))
      .map((name) => [name, name.replace(HASH, (_, hash: string, type) => `-${hash.slice(1)}${hash[0]}.${type}`)]),
  );
  const names = /[\w-]+-[\w-]{8}\.(?:js|css)/g;
  for (const path of globSync(`${to}/*.{js,css,html}`)) {
    const text = readFileSync(path, 'utf8');
    writeFileSync(
      path,
      text.replace(names, (name) => renamed.get(name) ?? name),
    );
  }
  for (const [name, next] of renamed) renameSync(join(to, name), join(to, next));
  execFileSync(process.execPath, ['node_modules/@angular/service-worker/ngsw-config.js', to, 'ngsw-config.json']);
}
