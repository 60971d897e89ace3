import { Capacitor } from '@capacitor/core';
import { TextZoom } from '@capacitor/text-zoom';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';

const LARGEST = 2;
/** An iPhone enlarges the page at a tap into a field whose text is below 16 pixels, and leaves it so. */
const SMALLEST = Capacitor.getPlatform() === 'ios' ? 1 : 0;

async function apply(): Promise<void> {
  const { value } = await TextZoom.getPreferred();
  await TextZoom.set({ value: 1 });
  document.documentElement.style.fontSize = `${Math.min(Math.max(value, SMALLEST), LARGEST) * 100}%`;
}

/**
 * Gives a native app the text size that its user has set for the phone. By itself, Android's web view enlarges text,
 * but not the boxes around it, and an iPhone's does nothing. The root's font size takes along all that is measured by
 * it.
 */
export async function applySystemTextSize(): Promise<void> {
  // The setting may have changed while another app was open.
  becomesVisible$.subscribe(() => void apply());
  await apply();
}
