import { booleanAttribute, Component, computed, input } from '@angular/core';
import { CustomFieldModel } from '@core/api/models/api-models';
import type { CustomField } from '@core/api/models/custom-field.model';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import type { HtmlAuthor } from '@core/content/html/sanitise-html';
import { addMissingScheme, parseLink } from '@core/content/links/safe-url';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import type { DisplayedCustomFieldEntry } from '../data/displayed-custom-fields';

const TYPES_IN_A_GROUP = ['text', 'url', 'paragraph'];
/**
 * Matches URLs and absolute paths. A plain word such as "none" isn't linked, because it would open a page of this app.
 */
const SCHEME_OR_PATH = /^(?:[a-z][a-z\d+.-]*:|\/)/i;

/** The value of one custom field, or the labelled values of a group. */
@Component({
  selector: 'pv-custom-field-content',
  imports: [CompileHtmlDirective, SafeHtmlDirective],
  template: `
    @for (line of lines(); track $index) {
      <div [class.pv-own-order]="line.label">
        @if (line.label) {
          <strong [pvSafeHtml]="line.label"></strong>
        }
        @if (line.type !== 'url') {
          <div [class.beside-label]="line.label" elements="*" [author]="line.author" [pvCompileHtml]="line.value"></div>
        } @else if (line.href; as href) {
          <a dir="ltr" [href]="href">{{ line.value }}</a>
        } @else {
          {{ line.value }}
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--pv-space-2);
      overflow-wrap: anywhere;
    }

    .beside-label {
      display: inline;
    }
  `,
})
export class CustomFieldContentComponent {
  readonly entry = input.required<DisplayedCustomFieldEntry>();
  /**
   * Set for a person's fields. If the person can edit a field, its HTML is limited to the formatting that attendees may
   * use.
   */
  readonly isPersonField = input(false, { transform: booleanAttribute });

  protected readonly lines = computed(() => {
    const entry = this.entry();
    const isGroup = 'childFields' in entry;
    const fields = isGroup
      ? entry.childFields.filter(({ data_type }) => TYPES_IN_A_GROUP.includes(data_type))
      : [entry];
    return fields.map(({ key, data_type, editable, childValue }) => ({
      label: isGroup && key && data_type !== 'paragraph' ? `${key}: ` : '',
      type: data_type,
      value: childValue.value,
      href: data_type === 'url' ? linkOf(childValue.value) : '',
      author: this.authorOf(editable),
    }));
  });

  private authorOf(editable: CustomField['editable']): HtmlAuthor {
    return this.isPersonField() && editable !== CustomFieldModel.EditableEnum.Admin ? 'attendee' : 'organiser';
  }
}

function linkOf(value: string): string {
  const link = addMissingScheme(value);
  return SCHEME_OR_PATH.test(link) && parseLink(link) ? link : '';
}
