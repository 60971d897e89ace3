const blankPage = document.implementation.createHTMLDocument();
const FORM_FIELDS = 'button, fieldset, img, input, object, output, select, textarea';
/**
 * Common names of form fields. Every element also has properties with these names, but no code reads them from an
 * organiser's form, so the fields may keep these names.
 */
const ALLOWED_NAMES = ['children', 'dir', 'hidden', 'id', 'lang', 'part', 'prefix', 'role', 'slot', 'style', 'title'];

/**
 * Removes ids and names that would hide a property that the app uses. Browsers expose an element under its id or name
 * as a property of its form, the document and the window. Other ids and names stay, because forms and style sheets need
 * them.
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

  // Checks the fields before the forms: if a form has a field named "getAttribute", `form.getAttribute` is that field
  // instead of the method.
  const hidesFromForm = (name: string) => name in HTMLElement.prototype && !ALLOWED_NAMES.includes(name);
  dropFrom(FORM_FIELDS, 'id', hidesFromForm);
  dropFrom(FORM_FIELDS, 'name', hidesFromForm);
  // Removes the names of all images. An image needs no name, and browsers expose the id of an image with a name as a
  // property of the document.
  dropFrom('embed, form, iframe, img, object', 'name', (name, element) => element.matches('img') || name in blankPage);
  dropFrom('*', 'id', isIdOfApp);

  for (const attribute of ['id', 'name']) {
    for (const element of markup.querySelectorAll(`[${attribute}]`))
      reserveGlobal(element.getAttribute(attribute) ?? '');
  }
}

function isIdOfApp(id: string): boolean {
  const element = document.getElementById(id);
  return !!element && !element.closest('.pv-rich-text');
}

/**
 * Browsers expose an element with an id as a global variable, so a library that looks for `process` could find an
 * element. Defines the variable as `undefined`, which takes precedence over the element.
 */
function reserveGlobal(name: string): void {
  if (!(name in window)) Reflect.defineProperty(window, name, { value: undefined, configurable: true, writable: true });
}
