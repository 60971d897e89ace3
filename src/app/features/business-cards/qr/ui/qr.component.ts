import { Component, effect, input, viewChild, type ElementRef } from '@angular/core';
import { create } from 'qrcode';

/** A QR code that fills its box. */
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

/** The white space around the code, which scanners need. Counted in modules, the squares of a QR code. */
const MARGIN = 2;

function renderQr(canvas: HTMLCanvasElement, data: string | null, size: number): void {
  const modules = data ? create(data, { errorCorrectionLevel: 'H' }).modules : undefined;
  const width = modules?.size ?? 0;
  const count = width + 2 * MARGIN;
  // Each module gets a whole number of pixels, because modules of uneven size are hard to scan. Setting the size also
  // clears the canvas.
  const scale = Math.ceil(size / count);
  canvas.width = canvas.height = count * scale;
  const context = canvas.getContext('2d');
  if (!context) return;
  // Also draws the white parts, because a browser's forced dark mode changes CSS backgrounds, but not images.
  context.fillStyle = 'white';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = 'black';
  modules?.data.forEach((isDark, index) => {
    const column = index % width;
    const row = Math.floor(index / width);
    if (isDark) context.fillRect((column + MARGIN) * scale, (row + MARGIN) * scale, scale, scale);
  });
}
