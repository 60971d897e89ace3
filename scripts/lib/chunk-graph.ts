import { readFileSync } from 'node:fs';
import { join } from 'node:path';

interface Import {
  path: string;
  kind: string;
}

interface Output {
  bytes: number;
  entryPoint?: string;
  inputs: Record<string, unknown>;
  imports: Import[];
}

interface Statistics {
  inputs: Record<string, { imports: Import[] }>;
  outputs: Record<string, Output>;
}

/** The scripts of a build and their imports, from the compiler's statistics file. */
export class ChunkGraph {
  private readonly inputs: Statistics['inputs'];
  private readonly outputs: Map<string, Output>;
  readonly main: string;

  constructor(folder: string, statisticsFile: string) {
    const { inputs, outputs } = JSON.parse(readFileSync(statisticsFile, 'utf8')) as Statistics;
    this.inputs = inputs;
    this.outputs = new Map(Object.entries(outputs).filter(([name]) => name.endsWith('.js')));
    this.main = this.chunkOf('src/main.ts');
    this.removeUnusedImports(folder);
  }

  get chunks(): string[] {
    return [...this.outputs.keys()];
  }

  /** The chunks that are loaded with `import()`. */
  get lazyChunks(): string[] {
    return [...new Set(this.chunks.flatMap((chunk) => this.importsOf(chunk, 'dynamic-import')))];
  }

  /** Returns the chunks that a file of the app or of a library loads with `import()`. */
  lazyImportsOf(source: string): string[] {
    const file = Object.keys(this.inputs).find((name) => name.endsWith(source));
    if (!file) throw new Error(`${source} is not part of the build.`);
    return (this.inputs[file]?.imports ?? [])
      .filter(({ kind }) => kind === 'dynamic-import')
      .map(({ path }) => this.chunkOf(path));
  }

  /** Returns the chunk whose entry point is the given file of the app or of a library. */
  chunkOf(source: string): string {
    const chunk = this.chunks.find((name) => this.outputs.get(name)?.entryPoint?.endsWith(source));
    if (!chunk) throw new Error(`${source} has no chunk of its own.`);
    return chunk;
  }

  bytesOf(chunk: string): number {
    return this.outputs.get(chunk)?.bytes ?? 0;
  }

  /** Returns whether a chunk contains only parts of Ionic, which do nothing until another chunk uses them. */
  isSideEffectFree(chunk: string): boolean {
    const files = Object.keys(this.outputs.get(chunk)?.inputs ?? {});
    return files.length > 0 && files.every((file) => file.includes('@ionic/core/components/'));
  }

  /** Returns the chunk and all chunks that must load before it runs. */
  withDependencies(chunk: string): Set<string> {
    const needed = new Set([chunk]);
    for (const name of needed) for (const imported of this.importsOf(name, 'import-statement')) needed.add(imported);
    return needed;
  }

  /**
   * Removes unused imports from this graph, but not from the built files. The compiler adds these imports: each chunk
   * that uses Ionic's index file imports all parts of Ionic.
   */
  private removeUnusedImports(folder: string): void {
    for (const [name, output] of this.outputs) {
      const code = readFileSync(join(folder, name), 'utf8');
      const isUsed = (chunk: string) => !code.includes(`import"./${chunk}"`);
      output.imports = output.imports.filter(({ path }) => isUsed(path) || !this.isSideEffectFree(path));
    }
  }

  private importsOf(chunk: string, importKind: string): string[] {
    const imports = this.outputs.get(chunk)?.imports ?? [];
    return imports.filter(({ path, kind }) => kind === importKind && this.outputs.has(path)).map(({ path }) => path);
  }
}
