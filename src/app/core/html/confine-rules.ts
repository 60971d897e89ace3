/** Names that the whole document shares, as the app uses them: those of its fonts, animations and properties. */
const NAMES_OF_APP = /^["']?(?:(?:--)?(?:pv|ion)-.*|(?:all )?material icons(?: outlined)?|inter(?: fallback)?)["']?$/i;
const WHOLE_PAGE = /^(?:(?::root|:scope|&|html|body)[\s>]*)+$/;
const PIECES = /\\.|"(?:\\.|[^"\\])*"|::|[^]/g;

/**
 * Narrows each rule down to `root` and what is in it. The browser has read the rules by then, so no brace too many lets one
 * out, and `:where()` leaves their weight as it was.
 */
export function confineRules(
  parent: { cssRules: CSSRuleList; deleteRule: (index: number) => void },
  root: string,
): void {
  for (let index = parent.cssRules.length - 1; index >= 0; index--) {
    const rule = parent.cssRules[index];
    // Older browsers wrap what stands beside a nested rule in one for the outer rule's own elements.
    const isOuterRule = rule instanceof CSSStyleRule && rule.selectorText === '&' && isWithinStyleRule(rule);
    if (rule instanceof CSSStyleRule && !isOuterRule) {
      const selectors = confineSelectors(rule.selectorText, root);
      rule.selectorText = selectors;
      // The browser keeps the old ones if it cannot read the new.
      if (!rule.selectorText.includes(root)) {
        parent.deleteRule(index);
        continue;
      }
    }
    if (NAMES_OF_APP.test(nameOf(rule))) parent.deleteRule(index);
    else if (rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule) confineRules(rule, root);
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
function confineSelectors(selectors: string, root: string): string {
  const inside = `:where(${root}, ${root} :not(pv-video *))`;
  const confined: string[] = [];
  let [subject, pseudoElement, depth] = ['', '', 0];
  const finish = () => {
    confined.push(
      WHOLE_PAGE.test(subject.trim()) ? `:where(${root})${pseudoElement}` : subject.trim() + inside + pseudoElement,
    );
    [subject, pseudoElement] = ['', ''];
  };
  for (const [piece] of selectors.matchAll(PIECES)) {
    if ('(['.includes(piece)) depth++;
    if (')]'.includes(piece)) depth--;
    if (piece === ',' && depth === 0) finish();
    else if (pseudoElement || (piece === '::' && depth === 0)) pseudoElement += piece;
    else subject += piece;
  }
  finish();
  return confined.join();
}
