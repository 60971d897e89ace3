/** How a request says who sends it. */
export function tokenHeader(token: string): { Authorization: string } {
  return { Authorization: `Token ${token}` };
}
