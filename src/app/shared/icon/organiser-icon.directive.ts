import { Directive, effect, ElementRef, inject, input } from '@angular/core';

const ICON_SIZE_PX = 24;
const canvasContext = document.createElement('canvas').getContext('2d');

/**
 * Switches an icon to the complete icon font if the build's smaller font lacks it. The smaller font contains only icons
 * that are referenced in the source code.
 */
export async function chooseIconFont(icon: Element): Promise<void> {
  const name = icon.textContent.trim();
  const font = `${ICON_SIZE_PX}px "Material Icons${icon.matches('.material-icons-outlined') ? ' Outlined' : ''}"`;
  const loadedFonts = await document.fonts.load(font, name).catch(() => undefined);
  // The icon can be measured only after its font has loaded, so it is checked again then. If the download has failed,
  // `ensureStyles` retries it.
  if (!loadedFonts?.length)
    document.fonts.addEventListener('loadingdone', () => void chooseIconFont(icon), { once: true });
  if (!canvasContext || !loadedFonts?.length || icon.textContent.trim() !== name) return;
  canvasContext.font = font;
  // An icon is as wide as it is high. If the font lacks the icon, the browser shows the letters of its name, which are
  // wider.
  icon.classList.toggle('pv-from-all-icons', canvasContext.measureText(name).width > ICON_SIZE_PX);
}

/** An icon that an organiser has selected by its name in the Material Icons font. */
@Directive({ selector: '.material-icons[pvOrganiserIcon]' })
export class OrganiserIconDirective {
  readonly pvOrganiserIcon = input.required<string | null>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      host.textContent = this.pvOrganiserIcon();
      void chooseIconFont(host);
    });
  }
}
