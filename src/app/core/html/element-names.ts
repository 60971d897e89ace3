const blankPage = document.implementation.createHTMLDocument();
const FORM_FIELDS = 'button, fieldset, img, input, output, select, textarea';
/** What every element has, but nobody reads of a stranger's form, and what people call their fields. */
const FIELD_WORDS = ['children', 'dir', 'hidden', 'id', 'lang', 'part', 'prefix', 'role', 'slot', 'style', 'title'];

/**
 * Browsers offer an element by its id or name as a property of its form, of the document and of the window. Markup needs
 * its names, for what a form sends and for style sheets, so it loses only those that would hide what the page itself uses.
 */
export function keepNamesApart(markup: DocumentFragment): void {
  const dropFrom = (
    selector: string,
    attribute: 'id' | 'name',
    isTaken: (name: string, element: Element) => boolean,
  ) => {
    for (const element of markup.querySelectorAll(`:is(${selector})[${attribute}]`)) {
      if (isTaken(element.getAttribute(attribute) ?? '', element)) element.removeAttribute(attribute);
    }
  };

  // The fields come first: until then, a form may not even answer to `getAttribute`.
  const hidesFromForm = (name: string) => name in HTMLElement.prototype && !FIELD_WORDS.includes(name);
  dropFrom(FORM_FIELDS, 'id', hidesFromForm);
  dropFrom(FORM_FIELDS, 'name', hidesFromForm);
  // A picture's name does nothing else, and would put its id on the document too.
  dropFrom('form, iframe, img', 'name', (name, element) => element.matches('img') || name in blankPage);
  dropFrom('*', 'id', isIdOfApp);

  for (const attribute of ['id', 'name']) {
    for (const element of markup.querySelectorAll(`[${attribute}]`))
      reserveGlobal(element.getAttribute(attribute) ?? '');
  }
}

function isIdOfApp(id: string): boolean {
  const holder = document.getElementById(id);
  return !!holder && !holder.closest('.pv-rich-text');
}

/** A library that asks for a global such as `process` must not be handed an element. An own property goes before it. */
function reserveGlobal(name: string): void {
  if (!(name in window)) Reflect.defineProperty(window, name, { value: undefined, configurable: true, writable: true });
}
