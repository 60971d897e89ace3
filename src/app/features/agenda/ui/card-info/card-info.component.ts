import { Component, input } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import type { PersonInline } from '@core/people/person-inline.model';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

/** A speaker or a document in an expanded session card. */
@Component({
  selector: 'pv-card-info',
  imports: [PersonIconComponent, PersonNameComponent, UnlessBrokenPipe],
  template: `
    @if (speaker(); as speaker) {
      <pv-person-icon aria-hidden="true" [person]="speaker" />
      <div>
        <pv-person-name class="line name" [person]="speaker" />
        <p class="line">{{ speaker.job_title }}</p>
        <p class="line">{{ speaker.company }}</p>
      </div>
    } @else if (document(); as document) {
      @if (document.thumbnail | unlessBroken; as url) {
        <img class="picture" alt="" [src]="url" />
      } @else {
        <span class="picture file" aria-hidden="true"><span class="material-icons">insert_drive_file</span></span>
      }
      <p class="line name">{{ document.name }}</p>
    }
  `,
  styleUrl: './card-info.component.scss',
})
export class CardInfoComponent {
  readonly speaker = input<PersonInline>();
  readonly document = input<Document>();
}
