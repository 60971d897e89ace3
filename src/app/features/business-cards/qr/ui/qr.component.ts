import { Component, effect, input, viewChild, type ElementRef } from '@angular/core';
import { create } from 'qrcode';

/** A QR code that fills its box. The white margin that a scanner needs is the caller's to give. */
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
      image-rendering: pixelated;
    }
  `,
  host: { role: 'img' },
})
export class QrComponent {
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');

  /** Nothing is drawn for an empty text. */
  readonly data = input.required<string | null>();
  /** The least width of the drawing, in pixels. */
  readonly size = input.required<number>();

  constructor() {
    effect(() => renderQr(this.canvas().nativeElement, this.data(), this.size()));
  }
}

function renderQr(canvas: HTMLCanvasElement, data: string | null, size: number): void {
  const modules = data ? create(data, { errorCorrectionLevel: 'H' }).modules : undefined;
  const count = modules?.size ?? 1;
  // Whole pixels for each module: uneven ones are hard to scan. Setting the size also wipes the canvas.
  const scale = Math.ceil(size / count);
  canvas.width = canvas.height = count * scale;
  const context = canvas.getContext('2d');
  modules?.data.forEach((isDark, index) => {
    if (isDark) context?.fillRect((index % count) * scale, Math.floor(index / count) * scale, scale, scale);
  });
}
