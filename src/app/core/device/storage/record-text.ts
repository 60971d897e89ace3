/** Holds a value that is not an object: the text "on" is stored as {"$$_":"on"}. */
const WRAPPER = '$$_';

export function toRecordText(value: unknown): string {
  return JSON.stringify(typeof value === 'object' ? value : { [WRAPPER]: value });
}

/** Null for a text that is no record. */
export function fromRecordText(text: string): unknown {
  try {
    const parsed: unknown = JSON.parse(text);
    return typeof parsed === 'object' && parsed && WRAPPER in parsed ? parsed[WRAPPER] : parsed;
  } catch {
    return null;
  }
}
