import { Component, input, output } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { SessionContentSectionComponent } from '@features/session-layout/ui/session-content-section.component';
import { SessionDescriptionComponent } from '@features/session-layout/ui/session-description.component';
import { SessionDocumentsListComponent } from '@features/session-layout/ui/session-documents-list.component';
import { SessionPeopleListComponent } from '@features/session-layout/ui/session-people-list.component';
import type { AbstractSubmission } from '../data/abstract.model';
import { AudioPlayerComponent } from './audio-player/audio-player.component';

@Component({
  selector: 'pv-abstract-detail-content',
  imports: [
    AudioPlayerComponent,
    SessionContentSectionComponent,
    SessionDescriptionComponent,
    SessionDocumentsListComponent,
    SessionPeopleListComponent,
  ],
  template: `
    @let poster = submission();
    @if (poster.citations || poster.displayed_audio) {
      <pv-session-content-section>
        <div class="pv-stack">
          @if (poster.citations) {
            <pv-session-description [description]="poster.citations" />
          }
          @if (poster.displayed_audio; as audio) {
            <pv-audio-player label="ABSTRACTS_AUDIO_COMMENTARY_LABEL" [audioSource]="audio.link" />
          }
        </div>
      </pv-session-content-section>
    }
    @if (poster.description) {
      <pv-session-content-section>
        <pv-session-description [description]="poster.description" />
      </pv-session-content-section>
    }
    @if (poster.presenters.length) {
      <pv-session-content-section header="ABSTRACTS_PRESENTERS_LABEL">
        <pv-session-people-list [people]="poster.presenters" (goToPerson)="personClicked.emit($event)" />
      </pv-session-content-section>
    }
    @if (poster.authors?.length && poster.authors; as authors) {
      <pv-session-content-section header="ABSTRACTS_AUTHORS_LABEL">
        <pv-session-people-list [people]="authors" (goToPerson)="personClicked.emit($event)" />
      </pv-session-content-section>
    }
    @if (poster.documents.length) {
      <pv-session-content-section header="ABSTRACTS_DOCUMENTS_LABEL">
        <pv-session-documents-list [documents]="poster.documents" (goToDocument)="documentClicked.emit($event)" />
      </pv-session-content-section>
    }
  `,
  styles: ':host { display: block; max-inline-size: 992px; margin-inline: auto; }',
})
export class AbstractDetailContentComponent {
  readonly submission = input.required<AbstractSubmission>();
  /** The person's id. */
  readonly personClicked = output<number>();
  readonly documentClicked = output<Document>();
}
