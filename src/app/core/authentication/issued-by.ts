/**
 * Whether this server issued the login, so that it may be sent there. True for logins of earlier versions, which lack
 * the URL.
 */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
