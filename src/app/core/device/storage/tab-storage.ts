import { tryStorage } from './try-storage';

/**
 * Reads and writes a record that survives a reload. It is lost when the tab is closed, unless `outlivesTab` is set. The
 * record is always empty if the browser blocks site data.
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
