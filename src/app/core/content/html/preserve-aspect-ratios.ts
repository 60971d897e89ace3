const LENGTH = /^(\d+(?:\.\d+)?)(px|pt|in|cm)?$/;
const PIXELS_PER_UNIT: Partial<Record<string, number>> = { pt: 4 / 3, in: 96, cm: 96 / 2.54 };

/**
 * Sets `--pv-shape` to the aspect ratio of images and players. The styles of `pv-rich-text` keep that ratio if the
 * element must shrink.
 */
export function preserveAspectRatios(markup: DocumentFragment): void {
  // Selects only iframes with players, because other iframes, such as forms, need their height.
  const selector = "img, video, iframe[allow*='picture-in-picture']";
  for (const element of markup.querySelectorAll<HTMLElement>(selector)) {
    const width = sizeOf(element, 'width');
    const height = sizeOf(element, 'height');
    if (!width || !height) continue;
    // Uses the size in the markup instead of the image file's, because the image may be cropped, or be a single pixel
    // that is stretched to a line.
    element.style.setProperty('--pv-shape', `${width} / ${height}`);
    if (element.style.height) Object.assign(element.style, { aspectRatio: 'var(--pv-shape)', height: 'fit-content' });
  }
}

/** Returns pixels, or 0 if the size is missing or in another unit. */
function sizeOf(element: HTMLElement, side: 'width' | 'height'): number {
  const [, size = 0, unit = ''] = LENGTH.exec(element.style[side] || (element.getAttribute(side) ?? '')) ?? [];
  return Number(size) * (PIXELS_PER_UNIT[unit] ?? 1);
}
