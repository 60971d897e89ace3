import { withSiteData } from './with-site-data';

/**
 * A record that outlives the document, but not its tab, or one that `outlivesTab` too. Where the browser blocks site data,
 * it is always empty.
 */
export function tabRecord(key: string, { outlivesTab = false } = {}) {
  const storage = () => (outlivesTab ? localStorage : sessionStorage);
  return {
    read: (): unknown => {
      const text = withSiteData(() => storage().getItem(key));
      return text ? (JSON.parse(text) as unknown) : undefined;
    },
    write: (value: unknown): void => withSiteData(() => storage().setItem(key, JSON.stringify(value))),
    remove: (): void => withSiteData(() => storage().removeItem(key)),
  };
}
