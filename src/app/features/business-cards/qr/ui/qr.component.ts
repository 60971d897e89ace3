import { Component, effect, input, viewChild, type ElementRef } from '@angular/core';
import { create } from 'qrcode';

/** Shows `data` as a QR code that is as wide as this element. */
@Component({
  selector: 'pv-qr',
  template: '<canvas #canvas></canvas>',
  styles: `
    :host,
    canvas {
      display: block;
      aspect-ratio: 1;
    }

    canvas {
      inline-size: 100%;
      border-radius: inherit;
      image-rendering: pixelated;
    }
  `,
  host: { role: 'img' },
})
export class QrComponent {
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  /** Empty or null: draws a white square. */
  readonly data = input.required<string | null>();
  /** The canvas's minimum width, in pixels. */
  readonly size = input.required<number>();

  constructor() {
    effect(() => renderQr(this.canvas().nativeElement, this.data(), this.size()));
  }
}

/** The width of the white border that scanners need around the code. In modules, which are the squares of a QR code. */
const QUIET_ZONE_MODULES = 2;

function renderQr(canvas: HTMLCanvasElement, data: string | null, size: number): void {
  const modules = data ? create(data, { errorCorrectionLevel: 'H' }).modules : undefined;
  const width = modules?.size ?? 0;
  const modulesPerSide = width + 2 * QUIET_ZONE_MODULES;
  // Each module gets a whole number of pixels, because modules of uneven size are hard to scan. Setting the size also
  // clears the canvas.
  const pixelsPerModule = Math.ceil(size / modulesPerSide);
  canvas.width = canvas.height = modulesPerSide * pixelsPerModule;
  const context = canvas.getContext('2d');
  if (!context) return;
  // Draws the white parts on the canvas, too. A browser's forced dark mode would darken a white CSS background.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = 'black';
  modules?.data.forEach((isDark, index) => {
    const column = index % width;
    const row = Math.floor(index / width);
    if (isDark)
      context.fillRect(
        (column + QUIET_ZONE_MODULES) * pixelsPerModule,
        (row + QUIET_ZONE_MODULES) * pixelsPerModule,
        pixelsPerModule,
        pixelsPerModule,
      );
  });
}
