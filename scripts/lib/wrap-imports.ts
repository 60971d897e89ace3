import { RolldownMagicString, type Plugin } from 'rolldown';

const IMPORT = /import\((["'`])\.\/([^"'`]+)\1\)/g;

/**
 * Replaces every `import()` with a call of the app's loader (`core/device/scripts/import-script.ts`). The loader also
 * gets the names of the files that the script needs, except those that are loaded at startup.
 */
export function wrapImports(isThereAtStart: (script: string) => boolean): Plugin {
  return {
    name: 'wrap-imports',
    renderChunk(code, _, __, { chunks }) {
      const filesFor = (script: string) => {
        const needed = new Set([script]);
        for (const file of needed) for (const name of chunks[file]?.imports ?? []) needed.add(name);
        return [...needed].filter((file) => !isThereAtStart(chunks[file]?.name ?? ''));
      };
      const wrapped = new RolldownMagicString(code);
      for (const { 0: statement, 2: script = '', index } of code.matchAll(IMPORT)) {
        const files = filesFor(script).map((file) => `"${file}"`);
        wrapped.appendLeft(index, 'pvImport(()=>').appendRight(index + statement.length, `,${files.join()})`);
      }
      return { code: wrapped.toString(), map: wrapped.generateMap({ hires: true }).toString() };
    },
  };
}
