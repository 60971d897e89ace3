import { escapeMarkup } from '../../http/outside-page';
import { seededRandom } from '../../platform/random';

const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`;

const SKIN = ['#f6d3b8', '#eab996', '#d39a6f', '#a9703f', '#7c4c2a', '#5d3a22'];
const HAIR = ['#1f1a17', '#241c19', '#2f2018', '#1a1a22', '#3d2718', '#5b3a1e', '#8a4b24', '#2b211c', '#b98a44'];
/** For each hair style: the hair behind the head, and the hair in front of the head. */
const HAIR_STYLES = [
  ['', '<path d="M65 92c-6-36 14-52 36-52s40 14 34 52c-4-14-8-22-14-27-14 6-30 6-43 2-6 6-10 14-13 25z"/>'],
  [
    '<path d="M58 92c0-34 16-52 42-52s42 18 42 52c0 22 6 36 4 56H54c-2-20 4-34 4-56z"/>',
    '<path d="M65 92c-2-28 12-44 35-44s37 16 35 44c-14-4-26-14-32-26-8 14-22 22-38 26z"/>',
  ],
  [
    '<circle cx="100" cy="76" r="47"/>',
    '<path d="M66 84c0-26 14-36 34-36s34 10 34 36c-8-12-18-17-34-17s-26 5-34 17z"/>',
  ],
  [
    '<circle cx="100" cy="38" r="16"/>',
    '<path d="M65 92c-3-30 13-45 35-45s38 15 35 45c-6-16-18-26-35-28-17 2-29 12-35 28z"/>',
  ],
  [
    '<path d="M59 90c0-32 16-48 41-48s41 16 41 48v24c0 8-6 10-12 10H71c-6 0-12-2-12-10z"/>',
    '<path d="M65 82c0-24 14-35 35-35s35 11 35 35c-10-6-22-8-35-8s-25 2-35 8z"/>',
  ],
] as const;

function portrait(seed: string): string {
  const random = seededRandom(`portrait ${seed}`);
  const hue = random.between(0, 359);
  const skin = random.pick(SKIN);
  const hair = random.pick(HAIR);
  const [behind, over] = random.pick(HAIR_STYLES);
  const glasses = random.chance(0.3)
    ? '<g fill="none" stroke="#262433" stroke-width="2.5"><circle cx="86" cy="94" r="10"/><circle cx="114" cy="94" r="10"/><path d="M96 93h8"/></g>'
    : '';
  return svg(
    200,
    200,
    `<rect width="200" height="200" fill="hsl(${hue} 65% 86%)"/><g fill="${hair}">${behind}</g>
    <path d="M30 200c2-36 28-52 70-52s68 16 70 52z" fill="hsl(${hue + 150} 42% 38%)"/>
    <path d="M86 120h28v30c-4 14-24 14-28 0z" fill="${skin}"/><path d="M86 120h28v16c-8 6-20 6-28 0z" opacity=".12"/>
    <ellipse cx="100" cy="93" rx="34" ry="40" fill="${skin}"/><g fill="${hair}">${over}</g>
    <circle cx="86" cy="94" r="3.4" fill="#221c1a"/><circle cx="114" cy="94" r="3.4" fill="#221c1a"/>
    <path d="M88 111c4 11 20 11 24 0z" fill="#fff"/>${glasses}`,
  );
}

function skyline(seed: string, width: number, ground: number, tallest: number): string {
  const random = seededRandom(seed);
  let towers = '';
  for (let x = -10; x < width;) {
    const towerWidth = random.between(tallest / 6, tallest / 2.6);
    const towerHeight = random.between(tallest / 3, tallest);
    towers += `M${x} ${ground}v${-towerHeight}h${towerWidth}v${towerHeight}z`;
    x += towerWidth + random.between(-4, 8);
  }
  return towers;
}

function scene(seed: string): string {
  const random = seededRandom(`scene ${seed}`);
  const hue = random.pick([175, 200, 220, 245, 265, 290, 325]);
  const layers = [330, 230, 130].map(
    (tallest, depth) =>
      `<path d="${skyline(`${seed} ${depth}`, 960, 480, tallest)}" fill="hsl(${hue} 48% ${46 - depth * 14}%)" opacity="${0.55 + depth * 0.22}"/>`,
  );
  return svg(
    960,
    540,
    `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 62% 42%)"/><stop offset=".85" stop-color="hsl(${hue + 110} 85% 78%)"/></linearGradient>
    <rect width="960" height="540" fill="url(#sky)"/>
    <circle cx="${random.between(160, 800)}" cy="${random.between(170, 250)}" r="78" fill="#fff3d1" opacity=".9"/>
    ${layers.join('')}<rect y="479" width="960" height="61" fill="hsl(${hue} 50% 13%)"/>`,
  );
}

const MARKS = [
  '<circle cx="100" cy="100" r="42" fill="none" stroke="#fff" stroke-width="20"/><circle cx="136" cy="64" r="16"/>',
  '<path d="M100 46l56 100H44z"/><path d="M100 96l28 50H72z" fill="#000" opacity=".25"/>',
  '<rect x="50" y="104" width="26" height="46" rx="8"/><rect x="87" y="78" width="26" height="72" rx="8"/><rect x="124" y="50" width="26" height="100" rx="8"/>',
  '<path d="M52 148c0-62 34-96 96-96 0 62-34 96-96 96z"/><path d="M52 148l60-60" stroke="#000" stroke-width="8" opacity=".25"/>',
  '<path d="M46 82q27-30 54 0t54 0M46 122q27-30 54 0t54 0" fill="none" stroke="#fff" stroke-width="18" stroke-linecap="round"/>',
  '<rect x="52" y="52" width="44" height="44" rx="8"/><rect x="104" y="104" width="44" height="44" rx="8"/><circle cx="126" cy="74" r="22" opacity=".6"/><circle cx="74" cy="126" r="22" opacity=".6"/>',
  '<path d="M112 42L60 110h34l-6 48 52-68h-34z"/>',
];

const logo = (name: string, colour: string) =>
  svg(
    200,
    200,
    `<rect width="200" height="200" fill="${colour}"/><g fill="#fff">${seededRandom(name).pick(MARKS)}</g>`,
  );

const eventIcon = (_: string, colour: string) =>
  svg(
    512,
    512,
    `<rect width="512" height="512" fill="${colour}"/><path d="M126 300a130 130 0 0 1 260 0z" fill="#ffd98a"/>
    <path d="M106 338h300M166 390h180" stroke="#fff" stroke-width="26" stroke-linecap="round"/>`,
  );

function eventBanner(title: string, colour: string): string {
  const words = title.split(' ');
  const lines = [words.slice(0, -1).join(' '), words.at(-1) ?? ''].map(
    (line, index) => `<text x="40" y="${88 + index * 52}">${escapeMarkup(line)}</text>`,
  );
  return svg(
    640,
    240,
    `<rect width="640" height="240" fill="${colour}"/><circle cx="530" cy="176" r="74" fill="#ffd98a"/>
    <path d="${skyline(title, 640, 240, 96)}" opacity=".22"/><path d="${skyline(colour, 640, 240, 56)}" opacity=".35"/>
    <g fill="#fff" font-family="Inter, 'Helvetica Neue', Arial, sans-serif" font-size="44" font-weight="700">${lines.join('')}</g>`,
  );
}

export const DRAWINGS = new Map<string, (subject: string, colour: string) => string>([
  ['event-banner', eventBanner],
  ['event-icon', eventIcon],
  ['logo', logo],
  ['portrait', portrait],
  ['scene', scene],
]);
