import { Component, effect, ElementRef, inject, input } from '@angular/core';
import { IconsService } from './icons.service';

/** One of the app's own SVG icons, rendered inline so that it has the colour of the surrounding text. */
@Component({
  selector: 'pv-svg-icon',
  template: '',
  styles: `
    :host {
      display: grid;
      flex: none;
      grid-template: 100% / 100%;
      inline-size: 24px;
      block-size: 24px;
      fill: currentColor;
    }
  `,
})
export class IconComponent {
  readonly name = input.required<string>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const icons = inject(IconsService);

    effect((onCleanup) => {
      const name = this.name();
      host.replaceChildren();
      const request = icons.getIcon(name).subscribe({
        next: (text) => host.replaceChildren(...parseSvg(text)),
        error: (error: unknown) => console.warn(`The icon "${name}" could not be loaded.`, error),
      });
      onCleanup(() => request.unsubscribe());
    });
  }
}

/** Returns an empty array if the text isn't SVG: a web server may respond with `index.html` if a file is missing. */
function parseSvg(text: string): SVGSVGElement[] {
  const svg: Element = new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
  if (!(svg instanceof SVGSVGElement)) return [];
  svg.querySelector('title')?.remove();
  svg.setAttribute('aria-hidden', 'true');
  svg.setAttribute('width', '100%');
  svg.setAttribute('height', '100%');
  return [svg];
}
