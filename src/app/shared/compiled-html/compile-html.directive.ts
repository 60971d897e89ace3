import { Directive, effect, ElementRef, inject, Injector, input, untracked } from '@angular/core';
import { attendeeText } from '@core/html/attendee-text';
import { sanitiseToFragment, type HtmlAuthor } from '@core/html/sanitise-html';
import { chooseIconFont } from '../icon/organiser-icon.directive';
import { HtmlService } from './html.service';

/** Shows server markup, cleaned as its author requires, with its embedded elements alive. */
@Directive({ selector: '[pvCompileHtml]', host: { class: 'pv-rich-text' } })
export class CompileHtmlDirective {
  readonly pvCompileHtml = input.required<string | null | undefined>();
  /** Whatever an attendee can edit is an attendee's. */
  readonly author = input.required<HtmlAuthor>();
  /** A selector that narrows down what an attendee's text may hold. */
  readonly elements = input('*');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const html = inject(HtmlService);

    effect((onCleanup) => {
      const markup = this.pvCompileHtml();
      const author = this.author();
      host.replaceChildren(
        author === 'organiser' ? sanitiseToFragment(markup, author) : attendeeText(markup, this.elements()),
      );
      host.querySelectorAll('.material-icons, .material-icons-outlined').forEach((icon) => void chooseIconFont(icon));
      onCleanup(untracked(() => html.embedComponents(host, injector)));
    });
  }
}
