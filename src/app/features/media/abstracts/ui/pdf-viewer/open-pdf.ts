import { getDocument, GlobalWorkerOptions, version, type PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { Observable } from 'rxjs';

const asset = (path: string) => new URL(`assets/pdf/${path}`, document.baseURI).href;

/** The pages of a PDF, which can be drawn for as long as the subscription lasts. Scripts in the file never run. */
export function openPdf(url: string | undefined): Observable<PDFPageProxy[]> {
  return new Observable((subscriber) => {
    if (!url) throw new Error('The document has no web address.');
    // The worker's file has no hash in its name, so its address names the version. An older file would refuse to work.
    GlobalWorkerOptions.workerSrc = asset(`pdf.worker.min.js?v=${version}`);
    const task = getDocument({
      url,
      cMapUrl: asset('cmaps/'),
      standardFontDataUrl: asset('standard_fonts/'),
      wasmUrl: asset('wasm/'),
      // The content security policy allows no WebAssembly. The decoders are there as plain scripts too.
      useWasm: false,
      // Loads the whole file at once: by the time of a later piece, the download token may have expired.
      disableRange: true,
    });
    task.promise
      .then((pdf) => Promise.all(Array.from({ length: pdf.numPages }, (_, index) => pdf.getPage(index + 1))))
      .then(
        (pages) => subscriber.next(pages),
        (error: unknown) => subscriber.error(error),
      );
    return () => void task.destroy();
  });
}
