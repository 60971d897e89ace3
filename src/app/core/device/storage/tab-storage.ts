import { tryStorage } from './try-storage';

/**
 * A record that outlives the document, but not its tab, or one that `outlivesTab` too. Where the browser blocks site
 * data, it is always empty.
 */
export function tabStorage(key: string, { outlivesTab = false } = {}) {
  const storage = () => (outlivesTab ? localStorage : sessionStorage);
  return {
    read: (): unknown => {
      const text = tryStorage(() => storage().getItem(key));
      return text ? (JSON.parse(text) as unknown) : undefined;
    },
    write: (value: unknown): void => tryStorage(() => storage().setItem(key, JSON.stringify(value))),
    remove: (): void => tryStorage(() => storage().removeItem(key)),
  };
}
