/** Returns a copy of the set. Removes the member if the set has it, and adds it otherwise. */
export function toggled<Member>(set: ReadonlySet<Member>, member: Member): Set<Member> {
  const result = new Set(set);
  if (!result.delete(member)) result.add(member);
  return result;
}
