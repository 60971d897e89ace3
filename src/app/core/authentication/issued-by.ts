/** Whether this server gave the login, and so may be sent it. Logins of earlier versions do not say, and pass. */
export function isIssuedBy(apiUrl: string, login: { api_url?: string }): boolean {
  return (login.api_url ?? apiUrl) === apiUrl;
}
