import { cpSync } from 'node:fs';

/**
 * Copies the PDF viewer's worker as a `.js` file, because web servers and native shells might not recognise an `.mjs`
 * file as a script. `angular.json` adds the copy to the build.
 */
export function copyPdfWorker(): void {
  cpSync('node_modules/pdfjs-dist/legacy/build/pdf.worker.min.mjs', 'dist/pdf/pdf.worker.min.js');
}
