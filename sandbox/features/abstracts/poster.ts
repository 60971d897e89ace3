import { cycle, seededRandom } from '../../platform/random';
import { assemblePdf, pdfText } from '../documents/pdf';
import { TAGS, type Study } from './studies';

type Shape = { x: number; y: number; colour: string } & (
  { width: number; height: number } | { size: number; text: string }
);

const SECTIONS: [heading: string, ...lines: string[]][] = [
  ['Question', 'Does a small, cheap change make', 'a difference that residents notice?'],
  ['Method', 'Measured before and after, against', 'similar places where nothing changed.'],
  ['Next', 'A larger trial with four more cities,', 'with all of the data in the open.'],
];

/** Lays out a research poster as shapes, for an SVG or a PDF. The origin of the coordinates is the top left corner. */
function layOut({ title, finding, tags }: Study, isPortrait: boolean) {
  const [width, height] = isPortrait ? [595, 842] : [842, 595];
  const [, pale, strong] = TAGS.find(([text]) => text === tags[0]) ?? cycle(TAGS, 0);
  const random = seededRandom(title);
  const chart = isPortrait ? { x: 36, y: 220, width: 523, height: 320 } : { x: 330, y: 220, width: 476, height: 310 };
  const step = (chart.width - 40) / 8;
  const shapes: Shape[] = [
    { x: 0, y: 0, width, height, colour: '#ffffff' },
    { x: 0, y: 0, width, height: 136, colour: strong },
    { x: 36, y: 48, size: 12, text: `HORIZON CITIES SUMMIT  /  ${tags.join(', ').toUpperCase()}`, colour: pale },
    { x: 36, y: 96, size: 30, text: title, colour: '#ffffff' },
    { x: 36, y: 188, size: 22, text: finding, colour: strong },
    { ...chart, colour: pale },
    ...Array.from({ length: 8 }, (_, index) => {
      const bar = 50 + index * 26 + random.pick([0, 12, 24, 36, 48]);
      const x = chart.x + 28 + index * step;
      const y = chart.y + chart.height - 20 - bar;
      return { x, y, width: step - 16, height: bar, colour: strong };
    }),
    ...SECTIONS.flatMap(([heading, ...lines], index) => {
      const y = isPortrait ? 584 + index * 74 : 244 + index * 100;
      return [
        { x: 36, y, size: 16, text: heading, colour: strong },
        ...lines.map((text, line) => ({ x: 36, y: y + 22 + line * 18, size: 13, text, colour: '#374151' })),
      ];
    }),
    { x: 0, y: height - 20, width, height: 20, colour: strong },
  ];
  return { width, height, shapes };
}

export function posterSvg(study: Study, isPortrait: boolean): string {
  const { width, height, shapes } = layOut(study, isPortrait);
  const elements = shapes.map((shape) => {
    const attributes = `x="${shape.x}" y="${shape.y}" fill="${shape.colour}"`;
    return 'text' in shape
      ? `<text ${attributes} font-size="${shape.size}">${shape.text}</text>`
      : `<rect ${attributes} width="${shape.width}" height="${shape.height}"/>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width * 3}" height="${height * 3}" viewBox="0 0 ${width} ${height}"
    font-family="Helvetica, Arial, sans-serif" font-weight="700">${elements.join('')}</svg>`;
}

export function posterPdf(study: Study, isPortrait: boolean, pictureUrl: string): string {
  const { width, height, shapes } = layOut(study, isPortrait);
  const drawing = shapes.map((shape) => {
    const channels = [1, 3, 5].map((at) => (parseInt(shape.colour.slice(at, at + 2), 16) / 255).toFixed(3));
    const mark =
      'text' in shape
        ? pdfText(shape.size, shape.x, height - shape.y, shape.text)
        : `${shape.x} ${height - shape.y - shape.height} ${shape.width} ${shape.height} re f`;
    return `${channels.join(' ')} rg ${mark}`;
  });
  const secondPage = `${pdfText(22, 36, height - 72, 'Take it with you')} ${pdfText(13, 36, height - 100, 'Tap this page to open the poster as a picture.')}`;
  return assemblePdf([drawing.join(' '), secondPage], width, height, pictureUrl);
}
