import type { Plugin } from 'rolldown';

const IMPORT = /import\((["'`])\.\/([^"'`]+)\1\)/g;

/**
 * Has the app's loader (`core/scripts/import-script.ts`) make every `import()`, and tells it which files the script needs
 * besides those that the app has started with.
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
      return code.replace(IMPORT, (statement, _quote, script: string) => {
        const files = filesFor(script).map((file) => `"${file}"`);
        return `pvImport(()=>${statement},${files.join()})`;
      });
    },
  };
}
