// Type-checks the examples in the docs, including their templates. An example is a code block that starts with the path
// of its file, such as `// src/app/features/tips/data/tip.model.ts`. Shorter snippets aren't checked.
import { globSync, readFileSync } from 'node:fs';
import { createCompilerHost, formatDiagnostics, NgtscProgram, readConfiguration, resolve } from '@angular/compiler-cli';
import { exitWithError } from './lib/commands';

const EXAMPLE = /```ts(\n *\/\/ (\S+\.ts)\n.*?)```/gs;
const BEFORE_REQUEST = /\n(?=.*this\.api\.\w+Tip)/g;

/** The examples by their path. If several guides show the same file, the last one counts. */
const examples = new Map<string, { guide: string; code: string }>();
for (const guide of globSync('{docs,sandbox}/**/*.md').sort()) {
  const markdown = readFileSync(guide, 'utf8');
  for (const match of markdown.matchAll(EXAMPLE)) {
    const [, block = '', path = ''] = match;
    // Empty lines replace the text above the block, so that errors show the line numbers of the guide.
    const linesAbove = markdown.slice(0, match.index).replace(/.+/g, '');
    // Most requests, such as `getTip`, are declared in snippets. This ignores the errors where examples call them.
    const code = block.replace(BEFORE_REQUEST, ' // @ts-ignore\n');
    examples.set(resolve(path), { guide, code: linesAbove + code });
  }
}

const { options } = readConfiguration('tsconfig.node.json');
const host = createCompilerHost({ options });
const disk = { ...host };
host.fileExists = (path) => examples.has(path) || disk.fileExists(path);
host.readFile = (path) => examples.get(path)?.code ?? disk.readFile(path);
// Otherwise, the compiler would look for files only in folders that exist on the disk.
host.directoryExists = undefined;

const program = new NgtscProgram([...examples.keys()], options, host);
const sourceOf = (path: string) => program.getTsProgram().getSourceFile(path);
const problems = [...examples.keys()].flatMap((path) => [
  ...program.getTsSyntacticDiagnostics(sourceOf(path)),
  ...program.getTsSemanticDiagnostics(sourceOf(path)),
  ...program.getNgSemanticDiagnostics(path),
]);

if (problems.length > 0) {
  for (const [path, { guide }] of examples) Object.assign(sourceOf(path) ?? {}, { fileName: guide });
  exitWithError(formatDiagnostics(problems));
}
