// A build gets small copies of the two icon fonts, with only the icons that are referenced in the app's source code.
// The complete fonts are larger than the app, and are needed only for icons that organisers choose.
import { globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { create, type Font } from 'fontkit';
import subsetFont from 'subset-font';

/** The output folder. `angular.json` adds its style sheet, `icons.css`, to builds. */
const FOLDER = 'dist/icons';
const FONTS = { 'Material Icons': 'icons', 'Material Icons Outlined': 'icons-outlined' };
/** Matches comments at the start of a line. A word in a comment must not add an icon. */
const COMMENTS = /^\s*(\/\*[^]*?\*\/|\/\/.*|<!--[^]*?-->)/gm;

const open = (font: Buffer) => create(font) as Font;

/** Returns the glyph for the name of an icon, if the font has one. */
function glyphOf(font: Font, name: string) {
  const [glyph, ...letters] = font.layout(name).glyphs;
  return letters.length === 0 ? glyph : undefined;
}

async function subset(file: string, words: string[]): Promise<Buffer> {
  const completeFont = readFileSync(`node_modules/material-icons/iconfont/material-${file}.woff2`);
  const font = open(completeFont);
  const icons = words.flatMap((word) => {
    const glyph = word.length > 1 && glyphOf(font, word);
    return glyph ? [{ name: word, character: font.stringsForGlyph(glyph.id).join('') }] : [];
  });
  const text = icons.map(({ name, character }) => name + character).join('');
  const smallFont = await subsetFont(completeFont, text, { targetFormat: 'woff2', noLayoutClosure: true });

  const result = open(smallFont);
  const lost = icons.filter(({ name }) => !glyphOf(result, name));
  if (lost.length > 0) throw new Error(`${file} lost ${lost.map(({ name }) => name).join(', ')}.`);
  return smallFont;
}

export async function writeIconFonts(): Promise<void> {
  const source = globSync('src/app/**/*.{ts,html}').map((path) => readFileSync(path, 'utf8').replace(COMMENTS, ''));
  const words = [...new Set(source.join('\n').match(/[a-z0-9_]+/g))];
  mkdirSync(FOLDER, { recursive: true });
  const faces = Object.entries(FONTS).map(async ([family, file]) => {
    writeFileSync(`${FOLDER}/${file}.woff2`, await subset(file, words));
    return `@font-face { font-family: '${family}'; font-display: block; src: url('./${file}.woff2') format('woff2'); }`;
  });
  writeFileSync(`${FOLDER}/icons.css`, (await Promise.all(faces)).join('\n'));
}
