import { Component, computed, inject, input, output, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { NoteDraftsService } from '../../data/note-drafts.service';
import type { Note } from '../../data/note.model';
import { NoteFieldsComponent } from '../note-fields/note-fields.component';
import { buildNoteForm } from '../note-fields/note-form';

/**
 * Filled once: later copies of the note leave what is typed alone. What is left unsaved is there the next time. Content goes
 * between the fields and Save.
 */
@Component({
  selector: 'pv-note-form',
  imports: [IonButton, NoteFieldsComponent, ReactiveFormsModule, TranslatePipe],
  template: `
    <form class="pv-stack" [formGroup]="form" (ngSubmit)="submit()">
      <pv-note-fields class="pv-card pv-card--padded" [inert]="submittingNote()" />
      <div class="pv-card pv-card--padded" [inert]="submittingNote()"><ng-content /></div>
      <ion-button type="submit" [disabled]="busy()">{{ 'NOTES_SAVE' | translate }}</ion-button>
    </form>
  `,
  styles: 'pv-note-fields { --note-rows: 9; } [inert] { opacity: 0.6; }',
})
export class NoteFormComponent implements OnInit {
  readonly note = input.required<Note>();
  /** A save ends by leaving the page, so nothing can be typed or added meanwhile: it would be lost. */
  readonly submittingNote = input.required<boolean>();
  /** For the same reason, saving waits for an upload. */
  readonly uploadingImage = input.required<boolean>();
  readonly submitNote = output<{ title: string; text: string }>();

  private readonly drafts = inject(NoteDraftsService);
  protected readonly form = buildNoteForm();
  protected readonly busy = computed(() => this.submittingNote() || this.uploadingImage());

  constructor() {
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.keepDraft());
  }

  ngOnInit(): void {
    this.form.setValue(this.drafts.find(this.note().id) ?? this.saved());
  }

  protected submit(): void {
    const { title, body } = this.form.getRawValue();
    if (this.form.invalid) this.form.markAllAsTouched();
    else if (!this.busy()) this.submitNote.emit({ title, text: body });
  }

  private keepDraft(): void {
    const [{ id }, typed] = [this.note(), this.form.getRawValue()];
    if (isDeepEqual(typed, this.saved())) this.drafts.discard(id);
    else this.drafts.keep(id, typed);
  }

  private saved() {
    const { title, body } = this.note();
    return { title, body: body || '' };
  }
}
