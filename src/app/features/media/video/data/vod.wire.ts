/** Shown as it stands when a video has not been prepared for playing. */
export const NO_PLAYBACK_IDS = 'NO_PLAYBACK_IDS';
