import { buildPreview } from './lib/builds';
import { printDemoInfo, startSandboxOnPort } from './lib/serve';

const sandbox = await startSandboxOnPort({ app: { folder: 'dist/preview/browser' } });
await buildPreview();
printDemoInfo(sandbox.origin);
