/** Returns a copy of the set, with the member added or removed. */
export function toggled<Member>(set: ReadonlySet<Member>, member: Member): Set<Member> {
  const result = new Set(set);
  if (!result.delete(member)) result.add(member);
  return result;
}
