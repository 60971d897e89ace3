/** Shown in these very letters for a video that has not been prepared for playing. */
export const NO_PLAYBACK_IDS = 'NO_PLAYBACK_IDS';
