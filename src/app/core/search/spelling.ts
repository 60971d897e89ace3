/** Phones type curly quotes and add blanks, and an accent may be a sign of its own: what looks the same is the same. */
function plainSpelling(text: string): string {
  return text
    .normalize('NFC')
    .replace(/[‘’ʼ´`]/g, "'")
    .replace(/[“”]/g, '"')
    .replace(/\s+/g, ' ')
    .trim();
}

/** Whether a text holds what was searched for, in any letter case. Nothing is in every text. */
export function holdsText(text: string, wanted: string): boolean {
  return plainSpelling(text).toLowerCase().includes(plainSpelling(wanted).toLowerCase());
}

/** How a text that was typed may be stored, the likeliest first. */
export function spellingsOf(typed: string): string[] {
  const plain = plainSpelling(typed);
  return [...new Set([plain, plain.replaceAll("'", '’'), plain.normalize('NFD')])];
}
