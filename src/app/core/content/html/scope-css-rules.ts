/**
 * The app's own fonts, animations and properties. The whole document shares these names, so no organiser may define
 * them.
 */
const RESERVED_NAMES =
  /^["']?(?:(?:--)?(?:pv|ion)-.*|(?:all )?material icons(?: outlined)?|inter(?: fallback)?)["']?$/i;
const WHOLE_PAGE = /^(?:(?::root|:scope|&|html|body)[\s>]*)+$/;
const SELECTOR_TOKENS = /\\.|"(?:\\.|[^"\\])*"|::|[^]/g;

/**
 * Restricts each rule to `root` and its descendants. Changes the parsed rules instead of their text, in which an extra
 * brace could end the restriction early. `:where()` keeps the specificity.
 */
export function scopeCssRules(
  parent: { cssRules: CSSRuleList; deleteRule: (index: number) => void },
  root: string,
): void {
  for (let index = parent.cssRules.length - 1; index >= 0; index--) {
    const rule = parent.cssRules[index];
    // Older browsers put declarations that follow a nested rule into a separate rule with the selector "&". This
    // selector stays unchanged, because it refers to the outer rule, which has been restricted already.
    const isOuterRule = rule instanceof CSSStyleRule && rule.selectorText === '&' && isWithinStyleRule(rule);
    if (rule instanceof CSSStyleRule && !isOuterRule) {
      const selectors = scopeSelectors(rule.selectorText, root);
      rule.selectorText = selectors;
      // If the browser can't parse the new selectors, it keeps the old ones. The rule would then apply everywhere, so
      // delete it.
      if (!rule.selectorText.includes(root)) {
        parent.deleteRule(index);
        continue;
      }
      // With `height: auto`, an image must keep the aspect ratio of its file. `--pv-auto` gives this ratio precedence
      // over `--pv-shape`, which `preserveAspectRatios` sets.
      if (rule.style.height === 'auto') rule.style.setProperty('--pv-auto', 'auto');
    }
    if (RESERVED_NAMES.test(nameOf(rule))) parent.deleteRule(index);
    else if (rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule) scopeCssRules(rule, root);
  }
}

function isWithinStyleRule({ parentRule }: CSSRule): boolean {
  return !!parentRule && (parentRule instanceof CSSStyleRule || isWithinStyleRule(parentRule));
}

function nameOf(rule: CSSRule | undefined): string {
  if (rule instanceof CSSFontFaceRule) return rule.style.getPropertyValue('font-family');
  return rule instanceof CSSKeyframesRule || rule instanceof CSSPropertyRule ? rule.name : '';
}

/**
 * Restricts selectors, as serialised by the browser, to `root`. Selectors for the whole page, such as `body`, match
 * `root` itself.
 */
function scopeSelectors(selectors: string, root: string): string {
  const inside = `:where(${root}, ${root} :not(pv-video *))`;
  const scopedSelectors: string[] = [];
  let subject = '';
  let pseudoElement = '';
  let depth = 0;
  const addSelector = () => {
    scopedSelectors.push(
      WHOLE_PAGE.test(subject.trim()) ? `:where(${root})${pseudoElement}` : subject.trim() + inside + pseudoElement,
    );
    [subject, pseudoElement] = ['', ''];
  };
  for (const [piece] of selectors.matchAll(SELECTOR_TOKENS)) {
    if ('(['.includes(piece)) depth++;
    if (')]'.includes(piece)) depth--;
    if (piece === ',' && depth === 0) addSelector();
    else if (pseudoElement || (piece === '::' && depth === 0)) pseudoElement += piece;
    else subject += piece;
  }
  addSelector();
  return scopedSelectors.join();
}
