/** The toast's text for a video without playback ids. It has no translation, so users see it as it is. */
export const NO_PLAYBACK_IDS = 'NO_PLAYBACK_IDS';
