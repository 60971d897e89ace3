import { existsSync, globSync, readFileSync } from 'node:fs';

export type NativePlatform = 'android' | 'ios';

interface Method {
  name: string;
  rtype?: string;
}

/** How the native shell describes a plugin to the page. */
export interface PluginHeader {
  name: string;
  methods: Method[];
}

/** The methods that every plugin has. */
const COMMON_METHODS: Method[] = [
  { name: 'addListener' },
  { name: 'removeListener' },
  ...['removeAllListeners', 'checkPermissions', 'requestPermissions'].map((name) => ({ name, rtype: 'promise' })),
];

const SWIFT_METHOD = /(?:CAPPluginMethod|\.init)\(\s*name:\s*"(\w+)",\s*returnType:\s*CAPPluginReturn(\w+)/g;
const ANDROID_METHOD =
  /@PluginMethod(\([^)]*\))?\s+(?:@\w+(?:\([^)]*\))?\s+)*(?:public |override |protected )*(?:void|fun)\s+(\w+)/g;
const NAME = { ios: /jsName\s*=\s*"(\w+)"/, android: /@CapacitorPlugin\(\s*(?:[^)]*?)name\s*=\s*"(\w+)"/s };

function methodsIn(code: string, platform: NativePlatform): Method[] {
  if (platform === 'ios')
    return [...code.matchAll(SWIFT_METHOD)].map(([, name = '', kind = '']) => ({ name, rtype: kind.toLowerCase() }));
  return [...code.matchAll(ANDROID_METHOD)].map(([, how = '', name = '']) => ({
    name,
    rtype: how.includes('RETURN_CALLBACK') ? 'callback' : 'promise',
  }));
}

/** Returns the app's plugins with the methods that their native code declares. */
export function readPluginHeaders(platform: NativePlatform): PluginHeader[] {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object };
  return Object.keys(dependencies).flatMap((dependency) => {
    const folder = `node_modules/${dependency}/${platform}`;
    if (!dependency.includes('capacitor') || !existsSync(folder)) return [];
    const files = globSync(`${folder}/**/*.{java,kt,swift}`).filter((file) => !/\/\w*test/i.test(file));
    const code = files.map((file) => readFileSync(file, 'utf8')).join('\n');
    const name = NAME[platform].exec(code)?.[1];
    return name ? [{ name, methods: [...COMMON_METHODS, ...methodsIn(code, platform)] }] : [];
  });
}
