import { cpSync } from 'node:fs';

/**
 * Web servers and native shells may not know `.mjs` as script. So `angular.json` takes the PDF viewer's worker from
 * here.
 */
export function copyPdfWorker(): void {
  cpSync('node_modules/pdfjs-dist/legacy/build/pdf.worker.min.mjs', 'dist/pdf/pdf.worker.min.js');
}
