type Container = Record<string, unknown>;

const isContainer = (value: unknown): value is Container => typeof value === 'object' && value !== null;

/**
 * Deep-merges `source` into `target`: objects by key, and arrays by index. Any other value, even null, replaces the old
 * one.
 */
export function mergeInto(target: object, source: unknown): void {
  if (!isContainer(source)) return;
  for (const [key, value] of Object.entries(source)) {
    if (key === '__proto__') continue;
    const current = (target as Container)[key];
    if (isContainer(current) && isContainer(value) && Array.isArray(current) === Array.isArray(value)) {
      mergeInto(current, value);
    } else {
      (target as Container)[key] = structuredClone(value);
    }
  }
}
