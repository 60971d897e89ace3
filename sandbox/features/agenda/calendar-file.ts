const stamp = (time: string) => new Date(time).toISOString().replace(/[-:]|\.\d+/g, '');
const escapeText = (text: string) => text.replace(/[\\;,]/g, '\\$&').replace(/\r?\n/g, '\\n');

export function calendarFile(name: string, entries: { title: string | null; start: string; end: string }[]): Response {
  const events = entries.flatMap(({ title, start, end }, index) => [
    'BEGIN:VEVENT',
    `UID:${name}-${index}@sandbox.example`,
    `DTSTAMP:${stamp(start)}`,
    `DTSTART:${stamp(start)}`,
    `DTEND:${stamp(end)}`,
    `SUMMARY:${escapeText(title ?? '')}`,
    'END:VEVENT',
  ]);
  const lines = ['BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Sandbox//Agenda//EN', ...events, 'END:VCALENDAR', ''];
  return new Response(lines.join('\r\n'), {
    headers: { 'Content-Type': 'text/calendar', 'Content-Disposition': `attachment; filename="${name}.ics"` },
  });
}
