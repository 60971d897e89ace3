import { getDocument, GlobalWorkerOptions, version, type PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { Observable } from 'rxjs';

const asset = (path: string) => new URL(`assets/pdf/${path}`, document.baseURI).href;

/** Emits the pages of a PDF. They can be rendered until the subscription ends. Scripts in the PDF never run. */
export function openPdf(url: string | undefined): Observable<PDFPageProxy[]> {
  return new Observable((subscriber) => {
    if (!url) throw new Error('The document has no URL.');
    // The URL contains the version, because the worker's file name has no hash, and a cached worker of another version
    // would fail.
    GlobalWorkerOptions.workerSrc = asset(`pdf.worker.min.js?v=${version}`);
    const task = getDocument({
      url,
      cMapUrl: asset('cmaps/'),
      standardFontDataUrl: asset('standard_fonts/'),
      wasmUrl: asset('wasm/'),
      // Loads the decoders as JavaScript, because the content security policy blocks WebAssembly.
      useWasm: false,
      // Loads the whole file in one request, because the download token may expire before a later range request.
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
