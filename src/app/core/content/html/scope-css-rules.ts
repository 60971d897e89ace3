/**
 * The app's own fonts, animations and properties. The whole document shares these names, so no organiser may define
 * them.
 */
const RESERVED_NAMES =
  /^["']?(?:(?:--)?(?:pv|ion)-.*|(?:all )?material icons(?: outlined)?|inter(?: fallback)?)["']?$/i;
const WHOLE_PAGE = /^(?:(?::root|:scope|&|html|body)[\s>]*)+$/;
const SELECTOR_TOKENS = /\\.|"(?:\\.|[^"\\])*"|::|[^]/g;

/**
 * Changes each rule so that it applies only to `root` and what is in it. This works on rules that the browser has read:
 * in their text, a brace too many could end the restriction early. `:where()` leaves their specificity as it was.
 */
export function scopeCssRules(
  parent: { cssRules: CSSRuleList; deleteRule: (index: number) => void },
  root: string,
): void {
  for (let index = parent.cssRules.length - 1; index >= 0; index--) {
    const rule = parent.cssRules[index];
    // Older browsers put declarations that follow a nested rule into a rule "&" of their own. It applies to what the
    // outer rule applies to, which has been restricted already.
    const isOuterRule = rule instanceof CSSStyleRule && rule.selectorText === '&' && isWithinStyleRule(rule);
    if (rule instanceof CSSStyleRule && !isOuterRule) {
      const selectors = scopeSelectors(rule.selectorText, root);
      rule.selectorText = selectors;
      // If the browser cannot read the new selectors, it keeps the old ones, and the rule would apply everywhere.
      if (!rule.selectorText.includes(root)) {
        parent.deleteRule(index);
        continue;
      }
      // If the organiser leaves the height to a picture, its own shape holds, see `preserveAspectRatios`.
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

/** The selectors of a rule as the browser writes them. What is meant for the whole page goes to `root`. */
function scopeSelectors(selectors: string, root: string): string {
  const inside = `:where(${root}, ${root} :not(pv-video *))`;
  const confined: string[] = [];
  let subject = '';
  let pseudoElement = '';
  let depth = 0;
  const finish = () => {
    confined.push(
      WHOLE_PAGE.test(subject.trim()) ? `:where(${root})${pseudoElement}` : subject.trim() + inside + pseudoElement,
    );
    [subject, pseudoElement] = ['', ''];
  };
  for (const [piece] of selectors.matchAll(SELECTOR_TOKENS)) {
    if ('(['.includes(piece)) depth++;
    if (')]'.includes(piece)) depth--;
    if (piece === ',' && depth === 0) finish();
    else if (pseudoElement || (piece === '::' && depth === 0)) pseudoElement += piece;
    else subject += piece;
  }
  finish();
  return confined.join();
}
