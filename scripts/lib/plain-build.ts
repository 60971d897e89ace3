// `npm run build -- --plain` ships the compiler's own files. None of this goes by what is in them, so that it holds
// whatever the next version of the compiler makes of them.
import { globSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';

interface WorkerConfig {
  assetGroups: { name: string; installMode: string; resources: { files: string[] } }[];
}

/** Takes the source maps out of the folder that is served, to where the error reports' ones always are. */
export function moveSourceMaps(outputPath: string): void {
  const maps = join(outputPath, 'source-maps');
  mkdirSync(maps, { recursive: true });
  for (const map of globSync(`${outputPath}/browser/*.map`)) renameSync(map, join(maps, basename(map)));
}

/**
 * Writes the service worker's configuration, and gives its path. No name tells which scripts the app needs to start, or
 * without a connection, so all of them are fetched ahead.
 */
export function writeServiceWorkerConfig(outputPath: string): string {
  const config = JSON.parse(readFileSync('ngsw-config.json', 'utf8')) as WorkerConfig;
  config.assetGroups.unshift({ name: 'scripts', installMode: 'prefetch', resources: { files: ['/*.js'] } });
  const path = join(outputPath, 'ngsw-config.json');
  writeFileSync(path, JSON.stringify(config));
  return path;
}
