import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  resource,
  signal,
} from '@angular/core';
import { httpUrl } from '@core/content/links/safe-url';
import type { PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';

/** Phones don't support a larger canvas. */
const MAX_PIXELS = 16_000_000;

interface LinkAnnotation {
  url?: string;
  /** Left, bottom, right and top, in the PDF's units. */
  rect: [number, number, number, number];
}

/** A page of a PDF, which is rendered only while it is in or near the visible area. */
@Component({
  selector: 'pv-pdf-page',
  template: `
    <div class="sheet"></div>
    @for (link of links.hasValue() ? links.value() : []; track $index) {
      <a [href]="link.href" [style]="link.box">
        <span class="pv-visually-hidden">{{ link.href }}</span>
      </a>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      flex: none;
      background: #fff;
      box-shadow: var(--pv-shadow-overlay);
    }

    .sheet,
    a {
      position: absolute;
      display: grid;
      grid-template: minmax(0, 1fr) / minmax(0, 1fr);
    }

    .sheet {
      inset: 0;
    }
  `,
  host: { '[style.width.px]': 'size().width * scale()', '[style.height.px]': 'size().height * scale()' },
})
export class PdfPageComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isNear = signal(false);

  readonly page = input.required<PDFPageProxy>();
  /** CSS pixels per PDF unit. */
  readonly scale = input.required<number>();
  readonly failed = output();

  protected readonly size = computed(() => this.page().getViewport({ scale: 1 }));
  protected readonly links = resource({ params: this.page, loader: ({ params }) => linksOf(params) });

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const observer = new IntersectionObserver((entries) => this.isNear.set(!!entries.at(-1)?.isIntersecting), {
        root: this.host.parentElement,
        rootMargin: '100%',
      });
      observer.observe(this.host);
      destroyRef.onDestroy(() => observer.disconnect());
    });

    afterRenderEffect((onCleanup) => {
      const sheet = this.host.querySelector('.sheet');
      if (!this.isNear() || !this.scale()) {
        sheet?.replaceChildren();
        return;
      }
      const { width, height } = this.size();
      const scale = Math.min(this.scale() * devicePixelRatio, Math.sqrt(MAX_PIXELS / (width * height)));
      const viewport = this.page().getViewport({ scale });
      // Renders to a new canvas. Until it is ready, the previous canvas stays visible, stretched to the new size.
      const canvas = Object.assign(document.createElement('canvas'), {
        width: viewport.width,
        height: viewport.height,
      });
      canvas.style.width = canvas.style.height = '100%';
      const task = this.page().render({ canvas, viewport });
      let cancelled = false;
      task.promise.then(
        () => sheet?.replaceChildren(canvas),
        () => cancelled || this.failed.emit(),
      );
      onCleanup(() => {
        cancelled = true;
        task.cancel();
      });
    });
  }
}

async function linksOf(page: PDFPageProxy) {
  const viewport = page.getViewport({ scale: 1 });
  const toPercent = (x: number, y: number) => {
    const [left, top] = viewport.convertToViewportPoint(x, y) as [number, number];
    return { x: (left / viewport.width) * 100, y: (top / viewport.height) * 100 };
  };
  return ((await page.getAnnotations()) as LinkAnnotation[]).flatMap(({ url, rect }) => {
    const href = httpUrl(url);
    if (!href) return [];
    const from = toPercent(rect[0], rect[1]);
    const to = toPercent(rect[2], rect[3]);
    const box = {
      left: `${Math.min(from.x, to.x)}%`,
      top: `${Math.min(from.y, to.y)}%`,
      width: `${Math.abs(to.x - from.x)}%`,
      height: `${Math.abs(to.y - from.y)}%`,
    };
    return [{ href, box }];
  });
}
