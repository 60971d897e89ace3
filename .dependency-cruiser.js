import { readdirSync } from 'node:fs';
const forbid = (name, comment, from, to) => ({ name, comment, severity: 'error', from, to });

/** The folders of `core` and of `features`, each above those that it may import from. */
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

/** A rule for each folder of a layer. Tests may look at everything in it. */
function keepOrder(layer) {
  const order = ORDER[layer];
  const homeless = readdirSync(`src/app/${layer}`).filter((folder) => !order.includes(folder));
  if (homeless.length > 0) throw new Error(`Give ${homeless.join(' and ')} a place in ORDER (.dependency-cruiser.js).`);
  const anyOf = (folders) => `^src/app/${layer}/(${folders.join('|')})/`;
  return order.map((folder, place) =>
    forbid(
      `${layer}-${folder}-knows-only-what-is-below`,
      'Move what both need down: to a lower folder, or to a lower layer.',
      { path: anyOf([folder]), pathNot: '\\.test\\.ts$' },
      { path: `^src/app/${layer}/`, pathNot: anyOf(order.slice(place)) },
    ),
  );
}

/** Imports point one way: shell -> features -> shared -> core. */
export default {
  forbidden: [
    forbid('no-cycles', 'Move what both sides need into a file of its own.', {}, { circular: true }),
    forbid(
      'core-stands-alone',
      'Declare an injection token or an action in core, and let the higher layer supply it.',
      { path: '^src/app/core/' },
      { path: '^src/app/(shared|features|shell)/' },
    ),
    forbid(
      'shared-knows-only-core',
      'Take it as an input, or declare an injection token.',
      { path: '^src/app/shared/' },
      { path: '^src/app/(features|shell)/' },
    ),
    forbid(
      'features-do-not-know-the-shell',
      'What features read of the frame belongs in core.',
      { path: '^src/app/features/' },
      { path: '^src/app/shell/' },
    ),
    ...keepOrder('core'),
    ...keepOrder('features'),
    forbid(
      'pages-are-private',
      "Use another feature's data/ and ui/, never its pages/.",
      { path: '^src/app/features/([^/]+)/' },
      { path: '^src/app/features/.+/pages/', pathNot: '^src/app/features/$1/' },
    ),
    forbid(
      'app-does-not-know-its-harness',
      'The sandbox and the test kit are never shipped.',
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
