import { afterEach, expect, it } from 'vitest';
import { applyOrganiserStyles } from './organiser-styles';
import { sanitiseToFragment } from './sanitise-html';

const RED = 'rgb(255, 0, 0)';
const app = document.body.appendChild(document.createElement('section'));
let removeStyles: (() => void) | undefined;

/**
 * Returns the backgrounds of three buttons: one of the app, one in the organiser's markup and one in its video player.
 */
function coloursWith(css: string): string[] {
  app.innerHTML = '<button class="a">App</button><main><div class="pv-rich-text"></div></main>';
  const host = app.querySelector('div') ?? app;
  const markup = sanitiseToFragment(
    `<style>${css}</style><div lang="en"><button class="a">Page</button><pv-video><button>Play</button></pv-video></div>`,
    'organiser',
  );
  removeStyles = applyOrganiserStyles(markup, host);
  host.append(markup);
  return [...app.querySelectorAll('button')].map((button) => getComputedStyle(button).backgroundColor);
}

afterEach(() => removeStyles?.());

it.each([
  'button { background-color: red }',
  '* { background-color: red !important }',
  '.b, [title="a, b::c"], .a:is(p, button) { background-color: red }',
  'body .a, main > div .a { background-color: red }',
  '@media all { @supports (color: red) { .a { background-color: red } } }',
  ':lang(en) { .a { background-color: red } & > button { background-color: red } :not(&) { background-color: red } }',
  '.b {} } button { background-color: red } button { background-color: red } }',
  ':root { --brand: red; --pv-brand: red } body { background-color: blue } .a { background-color: var(--brand) }',
  '<!-- .b {} --> <!-- .b { background: url("data:image/svg+xml,<svg>") } .a { background-color: red } -->',
  '@import url("data:text/css,button{background-color:red}"); .a { background-color: red }',
])("%s applies only to the organiser's own markup", (css) => {
  const [ofApp, ofPage, ofPlayer] = coloursWith(css);
  expect(ofPage).toBe(RED);
  expect([ofApp, ofPlayer]).not.toContain(RED);
  removeStyles?.();
  expect(document.adoptedStyleSheets).toEqual([]);
});

it.each([
  ['font-size: 11.0pt; line-height: 1.5', ['29.3333px', '44px'], '14.6667px'],
  ['font-size: 14px; line-height: 44px', ['28px', '44px'], '14px'],
  ['font: 700 30px/44px Arial', ['60px', '60px'], '30px'],
])(
  "%s scales with the phone's text size, but not in an SVG, and lines grow only if the text needs it",
  (css, text, label) => {
    document.documentElement.style.fontSize = '32px';
    app.innerHTML = '<div class="pv-rich-text"></div>';
    const host = app.querySelector('div') ?? app;
    const byRule = 'class="a"';
    const byItself = `style="${css}"`;
    const markup = sanitiseToFragment(
      `<style>.a { ${css} }</style><p ${byRule}>a</p><p ${byItself}>a</p>
    <svg><text ${byRule}>a</text><text ${byItself}>a</text></svg>`,
      'organiser',
    );
    removeStyles = applyOrganiserStyles(markup, host);
    host.append(markup);
    const styles = [...app.querySelectorAll('p, text')].map((element) => getComputedStyle(element));
    expect(styles.slice(0, 2).map(({ fontSize, lineHeight }) => [fontSize, lineHeight])).toEqual([text, text]);
    expect(styles.slice(2).map(({ fontSize }) => fontSize)).toEqual([label, label]);
    document.documentElement.style.fontSize = '';
  },
);

it('keeps pseudo-elements, animations and fonts, except those with names that the app uses', () => {
  coloursWith(`.a::before, button:after { content: 'a, b' } @keyframes pv-fade { to { background-color: red } } @keyframes own {}
    @font-face { font-family: 'Material Icons'; src: url(a) } @font-face { font-family: Own; src: url(a) }`);
  const contents = [...app.querySelectorAll('.a')].map((button) =>
    ['::before', '::after'].map((pseudo) => getComputedStyle(button, pseudo).content),
  );
  expect(contents).toEqual([
    ['none', 'none'],
    ['"a, b"', '"a, b"'],
  ]);
  const names = document.adoptedStyleSheets.flatMap(({ cssRules }) => [...cssRules]).map(({ cssText }) => cssText);
  expect(names.join()).toMatch(/own.*Own/s);
  expect(names.join()).not.toMatch(/pv-fade|Material/);
});
