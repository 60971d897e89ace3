const EMOJI = new RegExp(String.raw`\p{RGI_Emoji}`, 'gv');

/** A symbol that is drawn as text unless U+FE0F follows it, such as the heart. It counts as an emoji either way. */
const BARE_SYMBOL = new RegExp(String.raw`[\p{Emoji}--\p{Emoji_Presentation}](?![\uFE0F\p{Emoji_Modifier}])`, 'gv');

/**
 * Emojis newer than version 15.0. They count as text, because only some browsers know them, and a message should look
 * the same to everyone.
 */
const NEWER_EMOJI = new RegExp(
  [
    String.raw`[\u{1F6D8}-\u{1F6DB}\u{1FA7D}-\u{1FA7F}\u{1FA89}-\u{1FA8F}\u{1FABE}\u{1FAC6}-\u{1FACD}]`,
    String.raw`[\u{1FADC}-\u{1FADF}\u{1FAE9}-\u{1FAEF}\u{1FAF9}-\u{1FAFF}]`,
    // Combined emojis: people who face right, shaking heads, the lime, the mushroom, new families and the ballet
    // dancer.
    String.raw`\u200D[\u27A1\u2194\u2195\u{1F7E9}\u{1F7EB}\u{1F9D2}\u{1FA70}]`,
    // The phoenix and the broken chain.
    String.raw`\u{1F426}\u200D\u{1F525}|\u26D3\uFE0F\u200D`,
    // Dancers and wrestlers with skin tones.
    String.raw`[\u{1F46F}\u{1F93C}]\p{Emoji_Modifier}\u200D|\u200D\u{1F430}`,
  ].join('|'),
  'u',
);

export function containsOnlyEmojis(text: string): boolean {
  // Returns early for text with letters, because the patterns contain thousands of sequences, and are slow to compile.
  if (/[a-z]/i.test(text)) return false;

  const qualified = text.replace(BARE_SYMBOL, '$&\uFE0F');
  return !NEWER_EMOJI.test(qualified) && /^[ \r\n]*$/.test(qualified.replace(EMOJI, ''));
}
