import { diffIndices } from 'node-diff3';

/** Replaces the lines from `start` up to, but not including, `end`. If `start` equals `end`, only inserts lines. */
interface Change {
  start: number;
  end: number;
  lines: readonly string[];
}

/**
 * Merges the lines that were changed here into another device's version of the same text. If both devices have changed
 * the same lines, `join` combines the lines.
 */
export function mergeLines(
  mine: string,
  before: string,
  theirs: string,
  join: (theirs: string, mine: string) => string,
): string {
  // Skips the comparison of lines if `before` is empty, because its single, empty line would match the blank lines
  // between paragraphs.
  if (!before) return resolveOverlap([theirs], [mine], join).join('\n');
  const common = before.split('\n');
  const apply = (changes: readonly Change[], from = 0, to = common.length) => {
    const ends = [from, ...changes.map(({ end }) => end)];
    const lines = changes.flatMap(({ start, lines: added }, index) => [...common.slice(ends[index], start), ...added]);
    return [...lines, ...common.slice(ends.at(-1), to)];
  };
  const changesBy = (isMine: boolean) =>
    diffIndices(common, (isMine ? mine : theirs).split('\n')).map(({ buffer1: [start, length], buffer2Content }) => ({
      ...{ start, end: start + length, lines: buffer2Content },
      isMine,
    }));

  const remaining = [...changesBy(false), ...changesBy(true)].sort((a, b) => a.start - b.start || a.end - b.end);
  const merged: Change[] = [];
  for (let next = remaining.shift(); next; next = remaining.shift()) {
    const { start } = next;
    let { end } = next;
    const overlapping = [next];
    // Two changes overlap if they replace the same line, or insert lines at the same position.
    while (remaining[0] && (remaining[0].start < end || remaining[0].end === start)) {
      end = Math.max(end, remaining[0].end);
      overlapping.push(...remaining.splice(0, 1));
    }
    const own = overlapping.filter(({ isMine }) => isMine);
    const others = overlapping.filter(({ isMine }) => !isMine);
    const lines =
      own.length > 0 && others.length > 0
        ? resolveOverlap(apply(others, start, end), apply(own, start, end), end > start ? join : undefined)
        : apply(overlapping, start, end);
    merged.push({ start, end, lines });
  }
  return apply(merged).join('\n');
}

function resolveOverlap(theirs: string[], mine: string[], join?: (theirs: string, mine: string) => string): string[] {
  const their = theirs.join('\n');
  const own = mine.join('\n');
  // The two versions are equal, or the user has added text to the other device's version.
  if (their === own || (their && own.includes(their))) return mine;
  if (join) return [join(their, own)];
  return their.includes(own) ? theirs : [...theirs, ...mine];
}
