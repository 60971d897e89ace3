import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { DownloadService } from '@core/content/links/download.service';
import { httpUrl } from '@core/content/links/safe-url';
import { observeSize } from '@core/device/browser/observe-size';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import type { PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { clampZoom, MINIMUM_ZOOM } from '../zoom';
import { openPdf } from './open-pdf';
import { PdfPageComponent } from './pdf-page.component';

/** A poster that is a PDF: its pages under a toolbar. At the least zoom a whole page fits the viewer. */
@Component({
  selector: 'pv-abstracts-pdf-viewer',
  imports: [LoadingSpinnerComponent, PdfPageComponent, TranslatePipe],
  templateUrl: './abstracts-pdf-viewer.component.html',
  styleUrl: './abstracts-pdf-viewer.component.scss',
  host: { '(contextmenu)': '$event.preventDefault()' },
})
export class AbstractsPdfViewerComponent {
  private readonly downloads = inject(DownloadService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  private readonly availableSize = signal({ width: 0, height: 0 });

  readonly documentUrl = input.required<string>();

  protected readonly pdf = rxResource({ params: this.documentUrl, stream: ({ params }) => openPdf(httpUrl(params)) });
  protected readonly pages = computed(() => (this.pdf.hasValue() ? this.pdf.value() : []));
  protected readonly hasFailed = linkedSignal(() => !!this.pdf.error());
  protected readonly zoom = signal(MINIMUM_ZOOM);
  protected readonly currentPage = signal(1);
  /** A phone's browser may give the whole screen to videos only. */
  protected readonly canPresent = document.fullscreenEnabled;

  constructor() {
    afterRenderEffect((onCleanup) => {
      const scroller = this.scroller().nativeElement;
      // Measured with its scroll bars. Otherwise they would shrink the pages as they appear, and so vanish again.
      const resizing = observeSize(scroller).subscribe(() => {
        if (scroller.offsetWidth)
          this.availableSize.set({ width: scroller.offsetWidth - 32, height: scroller.offsetHeight - 24 });
      });
      onCleanup(() => resizing.unsubscribe());
    });
  }

  protected scaleOf(page: PDFPageProxy): number {
    const { width, height } = page.getViewport({ scale: 1 });
    return (
      Math.max(0, Math.min(this.availableSize().width / width, this.availableSize().height / height)) * this.zoom()
    );
  }

  /** Keeps what is in the middle of the viewer there. */
  protected zoomBy(step: number): void {
    const view = this.scroller().nativeElement;
    const across = (view.scrollLeft + view.clientWidth / 2) / view.scrollWidth;
    const down = (view.scrollTop + view.clientHeight / 2) / view.scrollHeight;
    this.zoom.update((zoom) => clampZoom(zoom + step));
    afterNextRender(
      () =>
        view.scrollTo(
          across * view.scrollWidth - view.clientWidth / 2,
          down * view.scrollHeight - view.clientHeight / 2,
        ),
      { injector: this.injector },
    );
  }

  protected turnPage(step: number): void {
    const top = this.sheets()[this.currentPage() - 1 + step]?.offsetTop;
    if (top !== undefined) this.scroller().nativeElement.scrollTop = top - 12;
  }

  protected onScroll({ scrollTop, clientHeight }: HTMLElement): void {
    const above = this.sheets().filter(({ offsetTop }) => offsetTop <= scrollTop + clientHeight / 2);
    this.currentPage.set(Math.max(1, above.length));
  }

  protected togglePresentation(): void {
    (document.fullscreenElement ? document.exitFullscreen() : this.host.requestFullscreen()).catch(console.warn);
  }

  protected download(): void {
    void this.downloads.download(this.documentUrl());
  }

  private sheets(): HTMLElement[] {
    return [...this.scroller().nativeElement.children] as HTMLElement[];
  }
}
