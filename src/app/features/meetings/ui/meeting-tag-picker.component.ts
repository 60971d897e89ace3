import { Component, input, model } from '@angular/core';
import { toggled } from '@core/util/collections/toggled';
import type { MeetingTag } from '../data/meeting.model';

@Component({
  selector: 'pv-meeting-tag-picker',
  template: `
    @for (tag of tags(); track tag.id) {
      <button type="button" [attr.aria-pressed]="selected().includes(tag.id)" (click)="onToggleTag(tag.id)">
        {{ tag.text }}
      </button>
    }
  `,
  styles: `
    @use 'colours';

    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--pv-space-2);
    }

    button {
      min-block-size: 36px;
      padding-inline: var(--pv-space-4);
      border-radius: var(--pv-radius-round);
      background: var(--pv-subtle-background);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);

      &[aria-pressed='true'] {
        background: var(--pv-accent-color);
        box-shadow: inset 0 0 0 1px colours.on-card(accent);
        color: var(--pv-text-on-accent-color);
      }
    }
  `,
})
export class MeetingTagPickerComponent {
  readonly tags = input.required<MeetingTag[]>();
  readonly selected = model.required<number[]>();

  protected onToggleTag(id: number): void {
    this.selected.update((ids) => [...toggled(new Set(ids), id)]);
  }
}
