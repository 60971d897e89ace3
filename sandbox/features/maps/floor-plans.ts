import { escapeMarkup } from '../../http/outside-page';
import { EMPLOYERS } from '../../platform/people';

type Box = [x: number, y: number, width: number, height: number];

const INK = '#2b2a4a';

const rect = ([x, y, width, height]: Box, fill: string, radius = 12, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`;

const label = (x: number, y: number, text: string, size = 30, fill = INK) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}">${escapeMarkup(text)}</text>`;

const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

const dots = (columns: number, rows: number, x: number, y: number, step: number, radius: number, fill: string) =>
  repeat(
    columns * rows,
    (n) =>
      `<circle cx="${x + (n % columns) * step}" cy="${y + Math.floor(n / columns) * step}" r="${radius}" fill="${fill}"/>`,
  );

/** Draws a room with its name at the bottom, so that the pin in the middle doesn't cover the name. */
function room(box: Box, hue: number, name: string, size = 30): string {
  const [x, y, width, height] = box;
  return (
    rect(box, `hsl(${hue} 75% 93%)`, 12, `stroke="hsl(${hue} 45% 68%)" stroke-width="3"`) +
    label(x + width / 2, y + height - 22, name, size)
  );
}

const furnitureColour = (hue: number) => `hsl(${hue} 55% 79%)`;

const sheet = (body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="1000" height="1000" viewBox="0 0 1000 1000" text-anchor="middle"
    font-family="Inter, system-ui, sans-serif" font-weight="600">${rect([0, 0, 1000, 1000], '#e8eddf', 36)}${body}</svg>`;

const entrance = (x: number, y: number) =>
  `${rect([x - 50, y - 6, 100, 12], '#fff', 0)}<path d="M${x} ${y - 2}l18 26h-36z" fill="#4338ca"/>`;

const building = (box: Box) => rect(box, '#fff', 24, `stroke="${INK}" stroke-width="6"`);

function venue(): string {
  return sheet(`<path d="M0 36A36 36 0 0 1 36 0H964a36 36 0 0 1 36 36V96H0z" fill="#bfe0f2"/>
    ${repeat(4, (n) => `<path d="M${[60, 220, 680, 840][n]} ${n % 2 ? 62 : 38}q12-12 24 0t24 0t24 0t24 0" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round"/>`)}
    ${label(500, 60, 'North Quay', 30, '#1d5877')}${rect([0, 96, 1000, 16], '#d8d2c2', 0)}
    ${building([40, 140, 920, 770])}
    ${room([64, 164, 400, 330], 245, 'Harbour Hall', 36)}${rect([164, 184, 200, 44], 'hsl(245 55% 62%)', 8)}${label(264, 214, 'Stage', 24, '#fff')}
    ${dots(6, 7, 100, 262, 26, 8, furnitureColour(245))}${dots(6, 7, 298, 262, 26, 8, furnitureColour(245))}
    ${room([484, 164, 216, 240], 190, 'Canal Studio', 28)}${rect([542, 182, 100, 16], 'hsl(190 55% 50%)', 6)}${dots(7, 5, 514, 226, 26, 7, furnitureColour(190))}
    ${room([720, 164, 216, 240], 25, 'The Boatshed', 28)}${dots(3, 2, 764, 220, 64, 22, furnitureColour(25))}
    ${room([484, 470, 452, 300], 150, 'Expo Floor', 36)}
    ${repeat(15, (n) => rect([508 + (n % 5) * 84, 494 + Math.floor(n / 5) * 72, 68, 48], furnitureColour(150), 6))}
    ${room([64, 560, 220, 210], 42, 'Café')}${dots(4, 2, 104, 640, 46, 13, furnitureColour(42))}${rect([88, 580, 172, 22], 'hsl(42 65% 62%)', 8)}
    ${room([304, 560, 160, 210], 320, 'Quiet Room', 24)}${repeat(2, (n) => rect([322 + n * 96, 590, 28, 110], furnitureColour(320), 12))}
    ${room([64, 810, 110, 76], 220, 'WC', 28)}${room([194, 810, 180, 76], 220, 'Cloakroom', 26)}
    ${rect([410, 830, 180, 20], 'hsl(245 55% 62%)', 10)}${label(500, 882, 'Registration', 26)}
    ${room([660, 790, 276, 96], 95, 'Roof Terrace ↑', 26)}${repeat(12, (n) => rect([682 + n * 20, 804, 10, 26], furnitureColour(95), 3))}
    <path d="M500 790H474V527H264V504M474 527V437H828V414M592 437V414" fill="none" stroke="#c5c4dc" stroke-width="5" stroke-dasharray="1 13" stroke-linecap="round"/>
    ${entrance(500, 910)}${label(500, 974, 'Main entrance', 28)}
    ${dots(5, 1, 70, 956, 64, 22, '#b4d19a')}${dots(5, 1, 674, 956, 64, 22, '#b4d19a')}`);
}

function expo(): string {
  const stands = EMPLOYERS.slice(0, 12).map((name, index) => {
    const x = 70 + (index % 4) * 222;
    const y = 130 + Math.floor(index / 4) * 260;
    const lines = name
      .split(/ (.*)/, 2)
      .map((line, row) => label(x + 97, y + 112 + row * 30, line, line.length > 13 ? 19 : 24));
    const hue = [150, 190, 245][Math.floor(index / 4)] ?? 0;
    return room([x, y, 194, 190], hue, '') + label(x + 30, y + 32, String(index + 1), 22) + lines.join('');
  });
  return sheet(`${building([40, 40, 920, 870])}${label(500, 100, 'Expo Floor', 40)}${stands.join('')}
    ${entrance(500, 910)}${label(500, 974, 'From the foyer', 28)}`);
}

export const FLOOR_PLANS = new Map([
  ['venue', venue],
  ['expo', expo],
]);
