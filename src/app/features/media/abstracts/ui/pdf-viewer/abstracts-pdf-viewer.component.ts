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

/** Shows the pages of a PDF poster below a toolbar. At the minimum zoom, a whole page fits into the viewer. */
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
  /** `false` in phone browsers that allow full screen only for videos. */
  protected readonly canPresent = document.fullscreenEnabled;

  constructor() {
    afterRenderEffect((onCleanup) => {
      const scroller = this.scroller().nativeElement;
      // Measures the area including its scroll bars. Otherwise, a scroll bar would appear and disappear in a loop,
      // because it would make the pages smaller.
      const resizeSubscription = observeSize(scroller).subscribe(() => {
        if (scroller.offsetWidth)
          this.availableSize.set({ width: scroller.offsetWidth - 32, height: scroller.offsetHeight - 24 });
      });
      onCleanup(() => resizeSubscription.unsubscribe());
    });
  }

  protected scaleOf(page: PDFPageProxy): number {
    const { width, height } = page.getViewport({ scale: 1 });
    return (
      Math.max(0, Math.min(this.availableSize().width / width, this.availableSize().height / height)) * this.zoom()
    );
  }

  /** Zooms, and keeps the centre of the visible area in place. */
  protected zoomBy(step: number): void {
    const view = this.scroller().nativeElement;
    const centreX = (view.scrollLeft + view.clientWidth / 2) / view.scrollWidth;
    const centreY = (view.scrollTop + view.clientHeight / 2) / view.scrollHeight;
    this.zoom.update((zoom) => clampZoom(zoom + step));
    afterNextRender(
      () =>
        view.scrollTo(
          centreX * view.scrollWidth - view.clientWidth / 2,
          centreY * view.scrollHeight - view.clientHeight / 2,
        ),
      { injector: this.injector },
    );
  }

  protected turnPage(step: number): void {
    const top = this.pageElements()[this.currentPage() - 1 + step]?.offsetTop;
    if (top !== undefined) this.scroller().nativeElement.scrollTop = top - 12;
  }

  protected onScroll({ scrollTop, clientHeight }: HTMLElement): void {
    const pagesAbove = this.pageElements().filter(({ offsetTop }) => offsetTop <= scrollTop + clientHeight / 2);
    this.currentPage.set(Math.max(1, pagesAbove.length));
  }

  protected togglePresentation(): void {
    (document.fullscreenElement ? document.exitFullscreen() : this.host.requestFullscreen()).catch(console.warn);
  }

  protected download(): void {
    void this.downloads.download(this.documentUrl());
  }

  private pageElements(): HTMLElement[] {
    return [...this.scroller().nativeElement.children] as HTMLElement[];
  }
}
