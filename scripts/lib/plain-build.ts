// `npm run build -- --plain` ships the compiler's own files. This code doesn't depend on their content, so it also
// works with new versions of the compiler.
import { globSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';

interface WorkerConfig {
  assetGroups: { name: string; installMode: string; resources: { files: string[] } }[];
}

/** Moves the source maps out of the served folder, into the folder that `rebundleScripts` also uses. */
export function moveSourceMaps(outputPath: string): void {
  const maps = join(outputPath, 'source-maps');
  mkdirSync(maps, { recursive: true });
  for (const map of globSync(`${outputPath}/browser/*.map`)) renameSync(map, join(maps, basename(map)));
}

/**
 * Writes the service worker's configuration, and returns its path. The worker prefetches all scripts, because their
 * names don't tell which of them the app needs to start or to work offline.
 */
export function writeServiceWorkerConfig(outputPath: string): string {
  const config = JSON.parse(readFileSync('ngsw-config.json', 'utf8')) as WorkerConfig;
  config.assetGroups.unshift({ name: 'scripts', installMode: 'prefetch', resources: { files: ['/*.js'] } });
  const path = join(outputPath, 'ngsw-config.json');
  writeFileSync(path, JSON.stringify(config));
  return path;
}
