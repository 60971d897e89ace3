import { determineShade } from '@core/branding/palette';

const FAINT = /^rgba.* 0(\.[0-4]\d*)?\)$/;

/** Marks the boxes that are as light as a card, or as dark, whichever way the organiser coloured them. */
export function markGrounds(element: Element): void {
  const style = getComputedStyle(element);
  const { backgroundColor: color, backgroundImage: picture } = style;
  const isLikeCard = !FAINT.test(color) && determineShade(color) === style.getPropertyValue('--pv-card-shade');
  const isGround = isLikeCard || picture !== 'none';
  element.toggleAttribute('data-ground', isGround);
  // What stands on it inherits its text colour, which may be the organiser's.
  if (!isGround) for (const child of element.children) markGrounds(child);
}
