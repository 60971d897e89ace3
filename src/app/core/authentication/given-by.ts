/** A login goes to no server but the one that gave it. Earlier versions did not note which that was. */
export function isGivenBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
