const INPUT_METHOD_KEY = 229;

/**
 * Whether a key belongs to an input method, such as the Enter that selects a word. In Safari, the composition has ended
 * before the key event, so only the key code shows this.
 */
export const isComposing = (key: { isComposing: boolean; keyCode: number }): boolean =>
  key.isComposing || key.keyCode === INPUT_METHOD_KEY;
