import { readdirSync } from 'node:fs';
const forbid = (name, comment, from, to) => ({ name, comment, severity: 'error', from, to });

/** The folders of `core` and of `features`. Each may import only from those below it in the list. */
const ORDER = {
  core: [
    'navigation',
    'tracking',
    'alerts',
    'content',
    'interaction',
    'data',
    'overlays',
    'people',
    'authentication',
    'app',
    'device',
    'routing',
    'api',
    'util',
  ],
  features: [
    'session',
    'alerts',
    'activity-feed',
    'gamification',
    'meetings',
    'companies',
    'business-cards',
    'chat',
    'people',
    'agenda',
    'media',
    'session-layout',
    'maps',
    'account',
    'auth',
    'notes',
    'video-calls',
    'engagement',
    'content',
  ],
};

/** Returns a rule for each folder of `core` or `features`. Tests may import from all folders of their layer. */
function keepOrder(layer) {
  const order = ORDER[layer];
  const unlisted = readdirSync(`src/app/${layer}`).filter((folder) => !order.includes(folder));
  if (unlisted.length > 0) throw new Error(`Add ${unlisted.join(' and ')} to ORDER in .dependency-cruiser.js.`);
  const anyOf = (folders) => `^src/app/${layer}/(${folders.join('|')})/`;
  return order.map((folder, index) =>
    forbid(
      `${layer}-${folder}-imports-only-lower-folders`,
      'Move the shared code to a folder that is lower in ORDER, or to a lower layer.',
      { path: anyOf([folder]), pathNot: '\\.test\\.ts$' },
      { path: `^src/app/${layer}/`, pathNot: anyOf(order.slice(index)) },
    ),
  );
}

/** Imports point one way: shell -> features -> shared -> core. */
export default {
  forbidden: [
    forbid('no-cycles', 'Move the code that both files need to a third file.', {}, { circular: true }),
    forbid(
      'core-imports-no-other-layer',
      'Declare an injection token that the higher layer provides, or an action that it handles.',
      { path: '^src/app/core/' },
      { path: '^src/app/(shared|features|shell)/' },
    ),
    forbid(
      'shared-imports-only-core',
      'Add an input, or declare an injection token that the higher layer provides.',
      { path: '^src/app/shared/' },
      { path: '^src/app/(features|shell)/' },
    ),
    forbid(
      'features-do-not-import-the-shell',
      'Move the state or service to core.',
      { path: '^src/app/features/' },
      { path: '^src/app/shell/' },
    ),
    ...keepOrder('core'),
    ...keepOrder('features'),
    forbid(
      'features-do-not-import-pages-of-others',
      "Import from another feature's data/ or ui/. Its pages/ are private.",
      { path: '^src/app/features/([^/]+)/' },
      { path: '^src/app/features/.+/pages/', pathNot: '^src/app/features/$1/' },
    ),
    forbid(
      'app-does-not-import-test-code',
      'The sandbox, the test helpers and the scripts are not part of the app.',
      { path: '^src/', pathNot: '\\.test\\.ts$|^src/testing/' },
      { path: '^(sandbox|e2e|bench|scripts|src/testing)/' },
    ),
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsConfig: { fileName: 'tsconfig.test.json' },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'default', 'types'] },
  },
};
