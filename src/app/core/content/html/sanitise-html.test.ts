import { describe, expect, it } from 'vitest';
import { detectLinks, detectPhoneNumbers } from './detect-links';
import { sanitiseAttendeeHtml } from './sanitise-attendee-html';
import { sanitiseHtml, sanitiseToFragment, serialise } from './sanitise-html';

describe("an organiser's markup", () => {
  it.each([
    '<style>.a { color: red }</style><p class="a" style="margin: 0">Hello</p>',
    '<iframe src="https://maps.example/embed" allow="fullscreen" allowfullscreen="" sandbox="allow-scripts"></iframe>',
    '<a href="tel:+4420">Call</a><a href="transit://route/4" target="_blank">Route</a><a href="#top" name="b">Up</a>',
    '<object data="https://a.example/plan.pdf" type="application/pdf"><embed src="https://a.example/plan.svg"></object>',
    '<link rel="stylesheet" href="https://a.example/summit.css" media="screen">',
    '<form name="signup" action="https://a.example/join" method="post" target="_blank">' +
      ['name', 'title', 'action', 'method', 'target', 'children', 'role']
        .map((name) => `<input name="${name}">`)
        .join('') +
      '<select id="location" name="id"></select><button name="submit" formaction="https://a.example/wait">Join</button></form>',
    '<h2 id="title">Title</h2><section id="parentNode" class="a"></section><img id="cookie" src="a.png">',
    '<img src="data:image/png;base64,AAAA" alt="">',
    '<pv-countdown-timer target="2026-06-11T19:00:00Z" title="Doors: soon"></pv-countdown-timer>',
    '<pv-video videoid="4"></pv-video><div pv-open-module="3">Go</div>',
    '<pv-custom-html-element type="lightbox-image" options="{&quot;image&quot;:&quot;https://a.example/b.png&quot;}"></pv-custom-html-element>',
  ])('keeps %s', (html) => {
    expect(sanitiseHtml(html, 'organiser')).toBe(html);
  });

  it.each([
    ['<script>alert(1)</script>a', 'a'],
    ['<pv-tag onclick="alert(1)" data-tagged-id="../../users">a</pv-tag>', '<pv-tag>a</pv-tag>'],
    ['<a href=" Ja&#9;vaScript:alert(1)">a</a><a href="data:text/html,b">b</a>', '<a>a</a><a>b</a>'],
    [
      '<iframe srcdoc="<script>alert(1)</script>" src="https://a.example/"></iframe>',
      '<iframe src="https://a.example/"></iframe>',
    ],
    ['<iframe src="data:text/html,a"></iframe><iframe src="blob:a"></iframe><iframe></iframe>', ''],
    ['<base href="//a.example"><meta http-equiv="refresh" content="0">', ''],
    [
      '<object data="data:text/html,a"><embed src="blob:a">b</object><object data="a.example/b" codebase="//c"></object>',
      '<object>b</object><object data="https://a.example/b"></object>',
    ],
    [
      '<form action="javascript:alert(1)"><button formaction="javascript:alert(1)"></button></form>',
      '<form><button></button></form>',
    ],
    [
      '<a href="www.a.example/b">a</a><a href="c/d">b</a>',
      '<a href="https://www.a.example/b">a</a><a href="c/d">b</a>',
    ],
    [
      '<img src="a.png" referrerpolicy="Unsafe-URL"><img src="b.png" referrerpolicy="no-referrer">',
      '<img src="a.png"><img src="b.png" referrerpolicy="no-referrer">',
    ],
    ['<iframe src="a.example/b"></iframe>', '<iframe src="https://a.example/b"></iframe>'],
    [
      '<iframe src="https://a.example/" scrolling="no">Slides by <a href="https://a.example">Acme</a><script></script></iframe>',
      '<iframe src="https://a.example/"></iframe>',
    ],
    [
      '<style>\n<!--\n.a { color: red } --> <!-- @media (width<9px) { .a { background: url("data:,<!-- b --><svg>") } }--></style>',
      '<style>\n.a { color: red } --> @media (width< 9px) { .a { background: url("data:,\\3c !-- b -->\\3c svg>") } }--></style>',
    ],
    [
      '<link rel="preload" href="https://a.example/"><link rel="stylesheet" href="data:text/css,a"><link rel="manifest" href="/a">',
      '',
    ],
    // DOM clobbering: names that would shadow properties of `document` or of a form.
    [
      '<form name="cookie"></form><iframe name="body" src="https://a.example/"></iframe><img name="a" id="cookie">',
      '<form></form><iframe src="https://a.example/"></iframe><img id="cookie">',
    ],
    [
      '<form><input name="parentNode"><input id="classList" name="a"><img id="getAttribute"><button name="closest">b</button></form>',
      '<form><input><input name="a"><img><button>b</button></form>',
    ],
    ['<form><input name="attributes">a</form>b', 'b'],
    ['<form id="a"></form><input form="a" name="b">', '<form id="a"></form><input name="b">'],
    ['<h2>a <b style="font-weight:normal">b</b></h2>', '<h2>a <b style="font-weight:normal">b</b></h2>'],
  ])('is cleaned: %s', (html, clean) => {
    expect(sanitiseHtml(html, 'organiser')).toBe(clean);
  });

  it.each([
    '<style>a</<!--style><img src=x onerror=alert(1)></style>',
    '<style>}<<!--<!--/style><img src=x onerror=alert(1)></style>',
    '<style><!--</style><img src=x onerror=alert(1)>--></style>',
    '<svg><style><!--</style><img src=x onerror=alert(1)>--></style></svg>',
    '<svg></p><style><a id="</style><img src=x onerror=alert(1)>">',
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=alert(1)&gt;">',
    '<iframe src="https://a.example"><!--</iframe><img src=x onerror=alert(1)>--></iframe>',
    '<svg><iframe src="https://a.example"><style></iframe><img src=x onerror=alert(1)></style></svg>',
    '<noscript><iframe src="https://a.example"></noscript><img src=x onerror=alert(1)></iframe></noscript>',
  ])('runs no script when it is parsed again: %s', (html) => {
    const holder = new DOMParser().parseFromString(sanitiseHtml(html, 'organiser'), 'text/html');
    expect(holder.querySelectorAll('[onerror], script')).toHaveLength(0);
  });

  it.each([
    '<input type="password">',
    '<INPUT TYPE=PassWord>',
    '<input type=" password\n">',
    '<input type="&#112;ass&#119ord">',
    '<input/type=password type=text>',
    '<input is="x-a" type="password" disabled hidden>',
    '<input type="text" autocomplete="section-a Current-Password">',
    '<textarea autocomplete="new-password"></textarea>',
    '<svg><foreignObject><input type="password"></foreignObject></svg>',
    '<math><mtext><input type="password"></mtext></math>',
  ])('loses a password field: %s', (field) => {
    const form = '<form action="https://a.example/join"><input name="email">';
    const clean = sanitiseHtml(`${form}${field}</form>`, 'organiser');
    expect(clean).toContain(form);
    expect(clean).not.toMatch(/password/i);
  });

  it('creates no global variables, and loses ids that the app uses', () => {
    const app = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'app-menu' }));
    const page = document.body.appendChild(document.createElement('div'));
    page.append(
      sanitiseToFragment(
        '<p id="process">a</p><p id="3">b</p><p id="app-menu">c</p><form name="cordova"></form>',
        'organiser',
      ),
    );
    expect(page.querySelectorAll('#process, [id="3"], [name=cordova]')).toHaveLength(3);
    expect([Reflect.get(window, 'process'), Reflect.get(window, 'cordova')]).toEqual([undefined, undefined]);
    expect(page.querySelector('#app-menu')).toBeNull();
    app.remove();
    page.remove();
  });
});

describe("an attendee's markup", () => {
  const mention = '<pv-tag data-tagged-ct="people" data-tagged-id="7">@Ann lee.com</pv-tag>';

  it.each([
    [`<ul><li><em>Hi</em> ${mention}</li></ul>`, `<ul><li><em>Hi</em> ${mention}</li></ul>`],
    ['<p style="position:fixed" class="a" pv-open-module="3">a</p>', '<p>a</p>'],
    // Of the bold tags, removes only those with a normal font weight, which document editors add around copied text.
    ['<b style="font-weight:normal;" id="docs-1"><p>a</p></b>', '<p>a</p>'],
    ['<strong id="docs-1" style="font-weight: normal;">a</strong>', 'a'],
    ['<b id="a">a</b>', '<b>a</b>'],
    ['<b style="mso-bidi-font-weight:normal">a</b>', '<b>a</b>'],
    [
      '<iframe src="https://a.example"></iframe><img src="a"><pv-video videoid="1"></pv-video><form>a</form>',
      '<pv-video videoid="1"></pv-video><p>a</p>',
    ],
    [
      '<img src="https://a.example/b.png" alt="Me" class="a" style="position:fixed"><img src="data:image/png;base64,AAAA">',
      '<img src="https://a.example/b.png" alt="Me">',
    ],
    ['<a href="transit://a">a</a> <a href="javascript:go()">b</a> <a href="#c">c</a>', 'a b c'],
    ['<a href="/demo/user">a</a><a href="a.com/b">b</a>', '<a href="/demo/user">a</a><a href="https://a.com/b">b</a>'],
    [
      '<h3 id="a">Biography</h3><div class="b">Bo builds <span onclick="a">harbours</span>.</div><div>She lives in Oslo.</div>',
      '<h3>Biography</h3><div>Bo builds <span>harbours</span>.</div><div>She lives in Oslo.</div>',
    ],
    [
      '<blockquote>a</blockquote><table border="1"><tr><td colspan="2">b</td></tr></table>',
      '<blockquote>a</blockquote><table><tbody><tr><td>b</td></tr></tbody></table>',
    ],
    ['<article>a<section>b <b>c</b></section>d</article>', '<p>a</p><p>b <b>c</b></p><p>d</p>'],
    [
      '<details><summary>a</summary>b</details><fieldset><legend>c</legend><input name="childNodes">d</fieldset><dialog>e</dialog>f',
      '<p>a</p><p>b</p><p>c</p><p>d</p><p>e</p>f',
    ],
    [
      'See <b>www.a.com/x?y=1&amp;z</b>.',
      'See <b><a href="https://www.a.com/x?y=1&amp;z" rel="noopener">www.a.com/x?y=1&amp;z</a></b>.',
    ],
    ['<a href="https://a.com">b.com</a>', '<a href="https://a.com">b.com</a>'],
    ['<p>a</p><p></p><p>b</p><p></p>', '<p>a</p><p><br></p><p>b</p><p></p>'],
    ['2 > 1: a.com', '2 &gt; 1: <a href="https://a.com" rel="noopener">a.com</a>'],
    ['&lt;img src=x onerror=alert(1)&gt;', '&lt;img src=x onerror=alert(1)&gt;'],
  ])('is cleaned: %s', (html, shown) => {
    expect(serialise(sanitiseAttendeeHtml(html, '*'))).toBe(shown);
  });

  it.each([
    [
      '<pv-open-module id="3" class="a">a</pv-open-module><a href="#" pv-open-module="4">b</a>',
      '<pv-open-module id="3">a</pv-open-module><a pv-open-module="4">b</a>',
      'ab',
    ],
    [
      '<button pv-open-module="5" formaction="/a">c</button><button>d</button>',
      '<button pv-open-module="5">c</button>d',
      'cd',
    ],
    ['<p id="process" pv-open-module="cordova">e</p>', '<p>e</p>', '<p>e</p>'],
    [
      '<p pv-open-module="6"><span pv-open-module="7">f</span></p>',
      '<p pv-open-module="6">f</p>',
      '<p><span>f</span></p>',
    ],
  ])('keeps module buttons only where the author may be an organiser: %s', (html, ofAnyone, ofAttendee) => {
    expect(serialise(sanitiseAttendeeHtml(html, '*', 'anyone'))).toBe(ofAnyone);
    expect(serialise(sanitiseAttendeeHtml(html, '*'))).toBe(ofAttendee);
  });

  it('keeps the text of removed blocks on separate lines', () => {
    const html = '<h1>a</h1><table><tr><td>b</td><td><i>c</i></td></tr></table><ul><li>d</li></ul>e<hr>f';
    expect(serialise(sanitiseAttendeeHtml(html, 'p, ul, li'))).toBe('<p>a</p><p>b</p><p>c</p><ul><li>d</li></ul>e f');
  });

  // Any attendee can write the following markup, and it must not freeze the page for others.
  it.each([
    ['removed blocks', '<nav>x'.repeat(3000)],
    ['removed fieldsets', '<fieldset>x'.repeat(3000)],
    ['links without a URL', '<a>x<nav>'.repeat(3000)],
    ['links', '<a href=b.co>x<div>'.repeat(3000)],
    [
      'unclosed formatting tags',
      `<p>${Array.from({ length: 1000 }, (_, n) => `<b ${n}>`).join('')}${'<p>x'.repeat(3000)}`,
    ],
  ])('is cleaned within 4 seconds, even with thousands of nested %s', (_, html) => {
    const start = performance.now();
    const shown = sanitiseAttendeeHtml(html, ':not(img)');
    expect(performance.now() - start).toBeLessThan(4000);
    expect(shown.textContent.replaceAll(' ', '')).toBe('x'.repeat(3000));
    // Elements that are nested thousands of levels deep crash the browser.
    expect(shown.querySelector('* '.repeat(300))).toBeNull();
  });

  it('gets links for web and e-mail addresses in plain text, but for no other scheme', () => {
    const text = 'Mail ann@a.com,\nsee http://a.com or file:///etc/passwd';
    const pieces = detectLinks(text);
    expect(pieces.map((piece) => piece.text).join('')).toBe(text);
    expect(pieces.flatMap(({ href }) => href ?? [])).toEqual(['mailto:ann@a.com', 'http://a.com']);
  });

  it.each([
    ['请访问https://a.com/b查看', 'https://a.com/b'],
    ['官网a.com，谢谢', 'https://a.com'],
    ['자료는 https://a.com/b에서', 'https://a.com/b'],
    ['هل رأيتم https://a.com/b؟', 'https://a.com/b'],
    ['“https://a.com/b”. Next', 'https://a.com/b'],
    ['https://a.com/wiki/佐々木', 'https://a.com/wiki/佐々木'],
    ['https://a.com/報告2026年版.pdf', 'https://a.com/報告2026年版.pdf'],
    ['https://a.com/Q3報告.pdf', 'https://a.com/Q3報告.pdf'],
    ['https://a.com/„Zitat“', 'https://a.com/„Zitat“'],
    ['https://a.com/Col·lecció', 'https://a.com/Col·lecció'],
    // Links that the text editor has created. The first one also includes the text after the URL.
    ['<a href="https://a.com/b查看">a.com/b查看</a>', 'https://a.com/b'],
    ['<a href="tel:+4420">tel:+4420</a>', 'tel:+4420'],
  ])('gets a link only for the URL in %s', (html, href) => {
    const links = [...sanitiseAttendeeHtml(html, '*').querySelectorAll('a')];
    expect(links.map((link) => link.getAttribute('href'))).toEqual([href]);
  });

  it.each([
    ['هاتفي +966 50 123 4567 فقط', ['+966 50 123 4567']],
    ['الحساب SA03 8000 0000 6080 1016 7519 في المصرف', []],
  ])('gets a text direction for the phone numbers in %s', (text, numbers) => {
    expect(detectPhoneNumbers(text).flatMap((piece) => (piece.dir ? piece.text : []))).toEqual(numbers);
  });
});
