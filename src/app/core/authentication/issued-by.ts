/** Whether the login is from this server, and may be sent to it. Logins of earlier versions don't say, and pass. */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
