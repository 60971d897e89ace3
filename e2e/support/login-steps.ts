import type { Page } from '@playwright/test';
import { PASSWORD } from '@sandbox/platform/cast';
import type { Sandbox } from '@sandbox/server';
import { button, field } from './locators';

export async function submitEmail(page: Page, email: string): Promise<void> {
  await field(page, 'Email Address').fill(email);
  await button(page, 'Confirm').click();
}

export async function logIn(page: Page, email: string, password = PASSWORD): Promise<void> {
  await submitEmail(page, email);
  await field(page, 'Password').fill(password);
  await field(page, 'Password').press('Enter');
}

/** Logs in through the identity provider of the event `sso`. The event's login page must be open. */
export async function logInWithSingleSignOn(page: Page, name: string): Promise<void> {
  await button(page.getByRole('group', { name: 'Login with Partner Pass' }), 'Sign In').click();
  await page.getByRole('link', { name: `Continue as ${name}` }).click();
}

export async function logOut(page: Page): Promise<void> {
  await button(page, 'Profile').click();
  await button(page, 'Logout').click();
  // Wait until the menu has closed. Until then, the browser's Back button would only close the menu.
  await page.locator('ion-menu.show-menu').waitFor({ state: 'detached' });
}

/** Taps "Ok" in the alert dialog that contains the text. */
export async function dismissAlertDialog(page: Page, text: string): Promise<void> {
  const alert = page.getByRole('alertdialog').filter({ hasText: text });
  await alert.getByRole('button', { name: 'Ok' }).click();
  await alert.waitFor({ state: 'detached' });
}

export async function typeSecurityCode(page: Page, code: string): Promise<void> {
  await field(page, 'Character 1 of 6').click();
  await page.keyboard.type(code);
}

/** Returns the code in Arabic-Indic digits, which Arabic keyboards type. */
export const inArabicDigits = (code: string) =>
  code.replace(/\d/g, (digit) => String.fromCharCode(0x0660 + Number(digit)));

/** Returns the link or the code at the end of the latest e-mail. */
export const lastMailedLinkOrCode = (sandbox: Sandbox) => sandbox.outbox.at(-1)?.body.split(' ').at(-1) ?? '';
