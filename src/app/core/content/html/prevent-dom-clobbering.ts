const blankPage = document.implementation.createHTMLDocument();
const FORM_FIELDS = 'button, fieldset, img, input, object, output, select, textarea';
/**
 * People like to call their fields by these names. Every element has a property of that name too, but no code reads it
 * from somebody else's form, so the fields may keep them.
 */
const ALLOWED_NAMES = ['children', 'dir', 'hidden', 'id', 'lang', 'part', 'prefix', 'role', 'slot', 'style', 'title'];

/**
 * Browsers offer an element by its id or name as a property of its form, of the document and of the window. Markup
 * needs its names, for what a form sends and for style sheets, so it loses only those that would hide what the page
 * itself uses.
 */
export function preventDomClobbering(markup: DocumentFragment): void {
  const dropFrom = (
    selector: string,
    attribute: 'id' | 'name',
    isTaken: (name: string, element: Element) => boolean,
  ) => {
    for (const element of markup.querySelectorAll(`:is(${selector})[${attribute}]`)) {
      if (isTaken(element.getAttribute(attribute) ?? '', element)) element.removeAttribute(attribute);
    }
  };

  // Fields come first: one that is called "getAttribute" would hide that very method of its form.
  const hidesFromForm = (name: string) => name in HTMLElement.prototype && !ALLOWED_NAMES.includes(name);
  dropFrom(FORM_FIELDS, 'id', hidesFromForm);
  dropFrom(FORM_FIELDS, 'name', hidesFromForm);
  // A picture's name is of no use. It would only make the picture's id a property of the document, too.
  dropFrom('embed, form, iframe, img, object', 'name', (name, element) => element.matches('img') || name in blankPage);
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

/**
 * Browsers offer an element with an id as a global of that name, and a library that looks for `process` must not find
 * an element. A property of the window itself comes before that.
 */
function reserveGlobal(name: string): void {
  if (!(name in window)) Reflect.defineProperty(window, name, { value: undefined, configurable: true, writable: true });
}
