let hasWarned = false;

/**
 * Returns `undefined` if `use` throws. Wrap each access to `localStorage` and `sessionStorage` in this function,
 * because even reading them throws if the browser blocks site data.
 */
export function tryStorage<Result>(use: () => Result): Result | undefined {
  try {
    return use();
  } catch (error) {
    if (!hasWarned) console.warn('Device storage is full or unavailable.', error);
    hasWarned = true;
    return undefined;
  }
}
