const INPUT_METHOD_KEY = 229;

/**
 * Whether a key belongs to an input method, as the Enter that picks a word does. Safari has ended the composition by
 * then, and tells it by the key's code alone.
 */
export const isComposing = (key: { isComposing: boolean; keyCode: number }): boolean =>
  key.isComposing || key.keyCode === INPUT_METHOD_KEY;
