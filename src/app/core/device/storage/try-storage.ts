let hasWarned = false;

/** For `localStorage` and `sessionStorage`: even reading them throws where the browser blocks site data. */
export function tryStorage<Result>(use: () => Result): Result | undefined {
  try {
    return use();
  } catch (error) {
    if (!hasWarned) console.warn('Device storage is full or unavailable.', error);
    hasWarned = true;
    return undefined;
  }
}
