import { Capacitor } from '@capacitor/core';
import { TextZoom } from '@capacitor/text-zoom';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';

const LARGEST = 2;
/**
 * On an iPhone, tapping a field with text below 16 pixels zooms the page permanently. So the app ignores text sizes
 * below the phone's default.
 */
const SMALLEST = Capacitor.getPlatform() === 'ios' ? 1 : 0;

async function apply(): Promise<void> {
  const { value } = await TextZoom.getPreferred();
  await TextZoom.set({ value: 1 });
  document.documentElement.style.fontSize = `${Math.min(Math.max(value, SMALLEST), LARGEST) * 100}%`;
}

/**
 * Applies the phone's text size to the native app. Sets the root's font size, so that all sizes in `rem` scale, too. By
 * default, Android's web view enlarges the text, but not the boxes around it, and the iPhone's web view ignores the
 * setting.
 */
export async function applySystemTextSize(): Promise<void> {
  // The setting may have changed while another app was open.
  becomesVisible$.subscribe(() => void apply());
  await apply();
}
