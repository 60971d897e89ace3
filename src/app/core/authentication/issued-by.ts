/**
 * Whether the server at `apiUrl` issued the login. Only that server may receive it. Also true if an earlier version
 * stored the login, because it then has no `api_url`.
 */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
