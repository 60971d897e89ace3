import {
  ApplicationRef,
  createComponent,
  EnvironmentInjector,
  ErrorHandler,
  inject,
  reflectComponentType,
  Service,
  type ComponentRef,
  type Injector,
  type Type,
} from '@angular/core';
import { EMBEDDED_ELEMENTS } from '@core/content/html/embedded-element';
import { scrollToFragment } from '@core/content/links/scroll-to-fragment';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { CountdownTimerComponent } from './countdown-timer/countdown-timer.component';
import { CustomHtmlElementComponent } from './custom-html-element.component';
import { OpenAgendaFilterComponent } from './open-agenda-filter.component';
import { OpenModuleComponent } from './open-module.component';
import { TagComponent } from './tag.component';

/**
 * `pv-custom-html-element` must be the last entry. Its content is removed from the document until the component is
 * rendered, so the elements of any later entry would not be found in it.
 */
const COMPONENTS = new Map<string, Type<unknown>>([
  ['pv-open-module', OpenModuleComponent],
  ['pv-countdown-timer', CountdownTimerComponent],
  ['pv-open-agenda-filter', OpenAgendaFilterComponent],
  ['pv-tag', TagComponent],
  ['pv-custom-html-element', CustomHtmlElementComponent],
]);

/** Creates components for the embeddable elements of sanitised HTML. */
@Service()
export class HtmlService {
  private readonly application = inject(ApplicationRef);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly featureElements = inject(EMBEDDED_ELEMENTS);
  private readonly urlUtility = inject(UrlUtilityService);

  /** Creates components for the embeddable elements in `container`. Returns a function that destroys them. */
  embedComponents(container: HTMLElement, context: Injector): () => void {
    const components: ComponentRef<unknown>[] = [];
    let destroyed = false;
    const embed = (element: Element, type: Type<unknown>) => {
      if (!destroyed) components.push(this.embedElement(element, type, context));
    };

    container.querySelectorAll('[pv-open-module]:not(pv-open-module)').forEach(replaceWithOpenModule);
    for (const anchor of container.querySelectorAll('a[href]')) anchor.addEventListener('click', this.openLink);

    for (const { selector, load } of this.featureElements) {
      for (const element of container.querySelectorAll(selector)) {
        element.replaceChildren();
        load()
          .then((type) => embed(element, type))
          .catch((error: unknown) => this.errorHandler.handleError(error));
      }
    }
    for (const [selector, type] of COMPONENTS) {
      for (const element of container.querySelectorAll(selector)) if (container.contains(element)) embed(element, type);
    }

    return () => {
      destroyed = true;
      for (const component of components) component.destroy();
    };
  }

  /**
   * The element becomes the component's host, and keeps its attributes. An attribute with the name of an input sets
   * this input.
   */
  private embedElement(element: Element, type: Type<unknown>, context: Injector): ComponentRef<unknown> {
    const component = createComponent(type, {
      hostElement: element,
      projectableNodes: [[...element.childNodes]],
      elementInjector: context,
      environmentInjector: context.get(EnvironmentInjector),
    });
    for (const { templateName } of reflectComponentType(type)?.inputs ?? []) {
      if (element.hasAttribute(templateName)) component.setInput(templateName, element.getAttribute(templateName));
    }
    this.application.attachView(component.hostView);
    return component;
  }

  /** Opens the clicked link. Stops the `click` event, so that the card or row around the link doesn't open, too. */
  private readonly openLink = (event: Event): void => {
    if (!(event.target instanceof HTMLAnchorElement)) return;
    const isWithinPage = event.target.getAttribute('href')?.startsWith('#');
    if (isWithinPage && !scrollToFragment(event.target)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!isWithinPage) void this.urlUtility.open(event.target.href);
  };
}

function replaceWithOpenModule(element: Element): void {
  const opener = document.createElement('pv-open-module');
  for (const attribute of [...element.attributes]) opener.setAttributeNode(element.removeAttributeNode(attribute));
  opener.id = opener.getAttribute('pv-open-module') ?? '';
  opener.append(...element.childNodes);
  element.replaceWith(opener);
}
