/** The property for a value that isn't an object: the string "on" is stored as {"$$_":"on"}. */
const WRAPPER = '$$_';

export function toRecordText(value: unknown): string {
  return JSON.stringify(typeof value === 'object' ? value : { [WRAPPER]: value });
}

/** Returns null if the text isn't valid JSON. */
export function fromRecordText(text: string): unknown {
  try {
    const parsed: unknown = JSON.parse(text);
    return typeof parsed === 'object' && parsed && WRAPPER in parsed ? parsed[WRAPPER] : parsed;
  } catch {
    return null;
  }
}
