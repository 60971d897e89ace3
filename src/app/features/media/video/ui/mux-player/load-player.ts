/** Defines the `mux-player` element. */
export async function loadPlayer(): Promise<true> {
  await import('@mux/mux-player');
  // Switches casting off. For it, the player in Chromium runs a third party's script, without asking.
  const media = customElements.get('mux-video');
  if (media && 'chrome' in globalThis) {
    Object.defineProperty(media.prototype, 'disableRemotePlayback', { value: true, writable: true });
  }
  return true;
}
