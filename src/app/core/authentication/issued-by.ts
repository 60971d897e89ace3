/**
 * Whether the server at `apiUrl` issued the login, and may therefore receive its tokens. Also true for a login without
 * `api_url`, because earlier versions of the app didn't store this field.
 */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
