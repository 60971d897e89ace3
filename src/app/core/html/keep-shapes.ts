const PIXELS = /^(\d+(?:\.\d+)?)(?:px)?$/;

/**
 * Lets pictures and players get lower where there is less room than the width that their organiser chose. The styles of
 * `pv-rich-text` give them the height that belongs to the shape.
 */
export function keepShapes(markup: DocumentFragment): void {
  // Other frames, such as forms, need their height.
  const selector = "img, video, iframe[allow*='picture-in-picture']";
  for (const element of markup.querySelectorAll<HTMLElement>(selector)) {
    const [width, height] = [sizeOf(element, 'width'), sizeOf(element, 'height')];
    if (!width || !height) continue;
    // Not the picture's own shape, since it may be cropped, or a dot that is stretched to a line.
    element.style.aspectRatio = `${width} / ${height}`;
    if (element.style.height) element.style.height = 'fit-content';
  }
}

/** In pixels, or 0 if it is none or in another unit. */
function sizeOf(element: HTMLElement, side: 'width' | 'height'): number {
  return Number(PIXELS.exec(element.style[side] || (element.getAttribute(side) ?? ''))?.[1] ?? 0);
}
