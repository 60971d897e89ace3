/** Returns the local storage of a visitor who has dismissed the cookie banner and the global banner. */
export const returningVisitorStorage = (appName: string): Record<string, string> => ({
  [`${appName}-cookie-preferences`]: JSON.stringify({ cookies_dismissed: true }),
  [`${appName}-dismissed-global-message`]: JSON.stringify({ $$_: true }),
});
