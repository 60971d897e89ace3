import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import settings from '../src/assets/data/appConfig.json';
import { copyPdfWorker } from './lib/pdf-worker';
import { buildPreloadScript } from './lib/preload';
import { printDemoInfo, startSandboxOnPort } from './lib/serve';

async function findFreePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  await once(probe.close(), 'close');
  return port;
}

// The sandbox serves the app from the development server. The app and the API then have the same origin, as in a
// preview.
const devServerPort = await findFreePort();
const sandbox = await startSandboxOnPort({
  app: { devServerPort, createPreloadScript: () => buildPreloadScript({ main: 'main.js' }) },
});

// If `API_URL` names another server, the app uses the deployment's settings instead of the sandbox's.
const { API_URL } = process.env;
if (API_URL) sandbox.config = { ...settings, API_URL };
const options = API_URL ? ['--build-target=app:build:development'] : [];

copyPdfWorker();
const devServer = spawn('ng', ['serve', '--host=127.0.0.1', `--port=${devServerPort}`, ...options], {
  stdio: ['ignore', 'pipe', 'inherit'],
  env: { ...process.env, PORT: undefined },
  shell: process.platform === 'win32',
});
devServer.stdout.on('data', (chunk: Buffer) => {
  if (chunk.includes('Local:')) {
    if (API_URL) console.log(`\nThe events of ${API_URL} are at ${sandbox.origin}/…\n`);
    else printDemoInfo(sandbox.origin);
  } else if (!chunk.includes('chunk files')) process.stdout.write(chunk);
});
devServer.on('exit', (code) => process.exit(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => devServer.kill());
