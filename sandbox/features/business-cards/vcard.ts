import type { BusinessCardRequest } from '@features/business-cards/data/business-card.model';

const escapeText = (text: string | null | undefined) =>
  (text ?? '').replace(/[\\,;]/g, '\\$&').replace(/\r?\n/g, '\\n');

export function vcardFile(contacts: BusinessCardRequest[]): Response {
  const lines = contacts.flatMap(({ card: { profile }, notes }) => [
    'BEGIN:VCARD',
    'VERSION:3.0',
    `N:${escapeText(profile.last_name)};${escapeText(profile.first_name)};;${escapeText(profile.title)};`,
    `FN:${escapeText(`${profile.first_name} ${profile.last_name}`)}`,
    ...Object.entries({
      TITLE: profile.job_title,
      ORG: profile.company,
      TEL: profile.phone,
      EMAIL: profile.email,
      URL: profile.website,
      NOTE: notes,
    })
      .filter(([, value]) => value)
      .map(([name, value]) => `${name}:${escapeText(value)}`),
    'END:VCARD',
  ]);
  return new Response(`${lines.join('\r\n')}\r\n`, { headers: { 'Content-Type': 'text/vcard; charset=utf-8' } });
}
