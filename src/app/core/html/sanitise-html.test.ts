import { describe, expect, it } from 'vitest';
import { detectLinks } from './detect-links';
import { HtmlSanitisePipe } from './html-sanitise.pipe';
import { sanitiseHtml } from './sanitise-html';

describe("an organiser's markup", () => {
  it.each([
    '<style>.a { color: red }</style><p class="a" style="margin: 0">Hello</p>',
    '<iframe src="https://maps.example/embed" allow="fullscreen" allowfullscreen="" sandbox="allow-scripts"></iframe>',
    '<a href="tel:+4420">Call</a><a href="transit://route/4" target="_blank">Route</a>',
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
    ['<object data="a"></object><embed src="a"><base href="//a.example"><meta http-equiv="refresh" content="0">', ''],
    [
      '<form action="javascript:alert(1)"><button formaction="javascript:alert(1)"></button></form>',
      '<form><button></button></form>',
    ],
  ])('cleans %s', (html, clean) => {
    expect(sanitiseHtml(html, 'organiser')).toBe(clean);
  });
});

describe("an attendee's markup", () => {
  const mention = '<pv-tag data-tagged-ct="people" data-tagged-id="7">@Ann lee.com</pv-tag>';

  it.each([
    [`<ul><li><em>Hi</em> ${mention}</li></ul>`, `<ul><li><em>Hi</em> ${mention}</li></ul>`],
    ['<p style="position:fixed" class="a" pv-open-module="3">a</p>', '<p>a</p>'],
    ['<iframe src="https://a.example"></iframe><img src="a"><pv-video videoid="1"></pv-video><form>a</form>', 'a'],
    ['<a href="transit://a">a</a><a href="/demo/user">b</a>', '<a>a</a><a>b</a>'],
    [
      'See <b>www.a.com/x?y=1&amp;z</b>.',
      'See <b><a href="https://www.a.com/x?y=1&amp;z" rel="noopener">www.a.com/x?y=1&amp;z</a></b>.',
    ],
    ['<a href="https://a.com">b.com</a>', '<a href="https://a.com">b.com</a>'],
    ['<p>a</p><p></p><p>b</p><p></p>', '<p>a</p><p><br></p><p>b</p><p></p>'],
    ['2 > 1: a.com', '2 &gt; 1: <a href="https://a.com" rel="noopener">a.com</a>'],
    ['&lt;img src=x onerror=alert(1)&gt;', '&lt;img src=x onerror=alert(1)&gt;'],
  ])('shows %s', (html, shown) => {
    expect(new HtmlSanitisePipe().transform(html)).toBe(shown);
  });

  it('links web and mail addresses in plain text, and no other scheme', () => {
    const text = 'Mail ann@a.com,\nsee http://a.com or file:///etc/passwd';
    const pieces = detectLinks(text);
    expect(pieces.map((piece) => piece.text).join('')).toBe(text);
    expect(pieces.flatMap(({ href }) => href ?? [])).toEqual(['mailto:ann@a.com', 'http://a.com']);
  });
});
