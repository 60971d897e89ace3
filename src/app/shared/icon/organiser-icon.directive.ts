import { Directive, effect, ElementRef, inject, input } from '@angular/core';

const SIZE = 24;
const measuring = document.createElement('canvas').getContext('2d');

/**
 * The app's own fonts hold only the icons that the app names. Any other is drawn from the whole font, fetched for it.
 */
export async function chooseIconFont(icon: Element): Promise<void> {
  const name = icon.textContent.trim();
  const font = `${SIZE}px "Material Icons${icon.matches('.material-icons-outlined') ? ' Outlined' : ''}"`;
  const loaded = await document.fonts.load(font, name).catch(() => undefined);
  // A font or style sheet that was lost is fetched again elsewhere. Once a font has come, this looks again.
  if (!loaded?.length) document.fonts.addEventListener('loadingdone', () => void chooseIconFont(icon), { once: true });
  if (!measuring || !loaded?.length || icon.textContent.trim() !== name) return;
  measuring.font = font;
  // An icon fills one square. A name that the font lacks is set letter by letter.
  icon.classList.toggle('pv-from-all-icons', measuring.measureText(name).width > SIZE);
}

/** A glyph that an organiser chose by its name in the Material Icons font. */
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
