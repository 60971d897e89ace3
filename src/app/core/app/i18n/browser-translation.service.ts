import { DestroyRef, inject, Service } from '@angular/core';

const ICON = ':is(.material-icons, .material-icons-outlined):not([translate=no])';

const isTranslation = (node?: Node | null): node is HTMLElement => node?.nodeName === 'FONT';

/**
 * Keeps the page intact while the browser translates it. The browser replaces each text node with an element of its
 * own. An icon would then show its translated name, and later changes to a text node would stay invisible. So this
 * service restores the original text nodes of icons, and of text that changes. The browser then translates the changed
 * text again.
 */
@Service()
export class BrowserTranslationService {
  constructor() {
    const translations = new WeakMap<Node, ChildNode>();
    const changedTexts = new MutationObserver((changes) => {
      for (const { target } of changes) translations.get(target)?.replaceWith(target);
    });
    const replacedTexts = new MutationObserver((changes) => {
      for (const { target, addedNodes, removedNodes, previousSibling, nextSibling } of changes) {
        const [text] = removedNodes;
        const translation = [addedNodes[0], previousSibling, nextSibling].find(isTranslation);
        if (!(text instanceof Text) || !translation) continue;
        if (target instanceof Element && target.matches(ICON)) {
          target.setAttribute('translate', 'no');
          translation.replaceWith(text);
        } else {
          translations.set(text, translation);
          changedTexts.observe(text, { characterData: true });
        }
      }
    });
    replacedTexts.observe(document.body, { childList: true, subtree: true });
    inject(DestroyRef).onDestroy(() => [replacedTexts, changedTexts].forEach((observer) => observer.disconnect()));
  }
}
