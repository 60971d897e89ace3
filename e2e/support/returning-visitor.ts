/** The device records of someone who has put the cookie question and the global banner away. */
export const returningVisitorStorage = (appName: string): Record<string, string> => ({
  [`${appName}-cookie-preferences`]: JSON.stringify({ cookies_dismissed: true }),
  [`${appName}-dismissed-global-message`]: JSON.stringify({ $$_: true }),
});
