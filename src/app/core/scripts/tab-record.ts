let hasWarned = false;

/**
 * A record that outlives the document, but not its tab, or one that `outlivesTab` too. Where the browser blocks site data,
 * it is always empty.
 */
export function tabRecord(key: string, { outlivesTab = false } = {}) {
  const attempt = <Result>(use: (storage: Storage) => Result): Result | undefined => {
    try {
      return use(outlivesTab ? localStorage : sessionStorage);
    } catch (error) {
      // Even reading the storage throws where the browser blocks site data.
      if (!hasWarned) console.warn('Tab storage is full or unavailable.', error);
      hasWarned = true;
      return undefined;
    }
  };
  return {
    read: (): unknown => {
      const text = attempt((storage) => storage.getItem(key));
      return text ? (JSON.parse(text) as unknown) : undefined;
    },
    write: (value: unknown): void => attempt((storage) => storage.setItem(key, JSON.stringify(value))),
    remove: (): void => attempt((storage) => storage.removeItem(key)),
  };
}
