import { announce, startOnChosenPort } from './lib/serve';
import { buildPreview } from './lib/commands';

const sandbox = await startOnChosenPort({ app: { folder: 'dist/preview/browser' } });
await buildPreview();
announce(sandbox.origin);
