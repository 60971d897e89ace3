const INPUT_METHOD_KEY = 229;

/**
 * Whether a key belongs to an input method, such as the Enter that selects a word. In Safari, the composition has
 * already ended when the key event fires, so only the key code reveals such a key.
 */
export const isComposing = (key: { isComposing: boolean; keyCode: number }): boolean =>
  key.isComposing || key.keyCode === INPUT_METHOD_KEY;
