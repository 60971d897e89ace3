/** Defines the `mux-player` element. */
export async function loadPlayer(): Promise<true> {
  await import('@mux/mux-player');
  // To cast, Chromium's player runs a third party's script, without asking, and it has no switch for that.
  const media = customElements.get('mux-video');
  if (media && 'chrome' in globalThis) {
    Object.defineProperty(media.prototype, 'disableRemotePlayback', { value: true, writable: true });
  }
  return true;
}
