import { Component, input } from '@angular/core';
import type { AbstractTag } from '../data/abstract.model';

@Component({
  selector: 'pv-abstract-tag-list',
  template: `
    @for (tag of tags(); track tag.id) {
      <span class="pv-abstract-tag" [style.background-color]="tag.background_colour" [style.color]="tag.text_colour">
        {{ tag.text }}
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--pv-space-1);
    }

    span {
      padding: 2px 10px;
      border-radius: var(--pv-radius-round);
      font-size: var(--pv-font-caption);
      font-weight: var(--pv-weight-medium);
    }
  `,
})
export class AbstractTagListComponent {
  readonly tags = input.required<readonly AbstractTag[]>();
}
