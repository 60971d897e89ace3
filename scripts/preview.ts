import { announce, startOnChosenPort } from './lib/serve';
import { buildPreview } from './lib/builds';

const sandbox = await startOnChosenPort({ app: { folder: 'dist/preview/browser' } });
await buildPreview();
announce(sandbox.origin);
