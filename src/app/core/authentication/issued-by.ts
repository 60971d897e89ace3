/**
 * Whether the server at `apiUrl` issued the login, and may therefore receive its tokens. Also true for a login without
 * `api_url`, which an earlier version of the app has stored.
 */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
