/** Defines the `mux-player` element. */
export async function loadPlayer(): Promise<true> {
  await import('@mux/mux-player');
  // Disables casting. To support it in Chromium, the player would load a third party's script without consent.
  const media = customElements.get('mux-video');
  if (media && 'chrome' in globalThis) {
    Object.defineProperty(media.prototype, 'disableRemotePlayback', { value: true, writable: true });
  }
  return true;
}
