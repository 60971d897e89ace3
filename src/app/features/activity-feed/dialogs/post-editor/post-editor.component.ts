import { Component, computed, DestroyRef, effect, inject, input, signal, untracked, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { IonButton } from '@ionic/angular/ion-button';
import type { Action } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { RichTextEditorComponent } from '@shared/rich-text-editor/rich-text-editor.component';
import { transformDataToHtml, transformHtmlToData, type TaggedPerson } from '@shared/tagging/mentions';
import { RichTextTaggableInputDirective } from '@shared/tagging/rich-text-taggable-input.directive';
import { map, merge, of, Subject, type Observable } from 'rxjs';
import { ActivityFeedFacadeService } from '../../data/activity-feed-facade.service';
import type { Submission } from '../../data/activity-feed.actions';
import { injectPostDrafts, type PostDraft } from '../../data/post-drafts';

/** In characters of HTML, including the markup. */
const MAX_LENGTH = 2000;

const storedIn = (text: string): PostDraft => ({ text, people: transformHtmlToData(text), photo: null });

/** The body of the dialogs for new and existing posts. Closes its dialog once the server has stored the post. */
@Component({
  selector: 'pv-activity-feed-post-editor',
  imports: [
    BusyDirective,
    IonButton,
    ReactiveFormsModule,
    RichTextEditorComponent,
    RichTextTaggableInputDirective,
    TranslatePipe,
  ],
  templateUrl: './post-editor.component.html',
  styleUrl: './post-editor.component.scss',
})
export class PostEditorComponent implements OnInit {
  readonly heading = input.required<string>();
  readonly cancelLabel = input.required<string>();
  readonly submitLabel = input.required<string>();
  /** The id of the post's draft. */
  readonly recordId = input.required<string | number>();
  readonly initialHtml = input.required<string>();
  readonly submitAction = input.required<(text: string, submission: Submission) => Action>();
  /** Set for a stored post: fetches the post's current text, because another device may have changed the text. */
  readonly refetchHtml = input<() => Observable<string>>();
  /** Set for a new post: the id of the newest post in the list. */
  readonly newestId = input<number>();
  /** Whether the feed already contains the field's text. */
  readonly isPosted = input(false);
  /** The state of the post's photo or video. If 'ready', the text may be empty. */
  readonly attachment = input<'none' | 'adding' | 'ready'>('none');

  private readonly destroyRef = inject(DestroyRef);
  private readonly drafts = injectPostDrafts();
  private readonly feed = inject(ActivityFeedFacadeService);
  protected readonly overlay = inject(OverlayRef);
  private readonly toasts = inject(ToastService);

  protected readonly textControl = new FormControl('', { nonNullable: true });
  private readonly mentions = new Subject<void>();
  protected readonly taggedData = signal<readonly TaggedPerson[]>([]);
  protected readonly sending = signal(false);
  private readonly text = toSignal(this.textControl.valueChanges, { initialValue: '' });
  protected readonly tooLong = computed(() => this.text().length > MAX_LENGTH);
  protected readonly canSubmit = computed(() => {
    const hasContent = this.attachment() === 'none' ? !!this.text() : this.attachment() === 'ready';
    return hasContent && !this.tooLong();
  });

  constructor() {
    // Shows a draft that is restored while this dialog is open. That happens if the user cancelled a post while it was
    // being sent, reopened the dialog, and the request then failed.
    effect(() => {
      const draft = this.drafts.get(this.recordId());
      if (draft) untracked(() => this.show(draft));
    });
  }

  ngOnInit(): void {
    const stored = storedIn(this.initialHtml());
    this.show(this.drafts.rebase(this.recordId(), stored));
    const changes$ = merge(this.textControl.valueChanges, this.mentions);
    changes$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      const { photo } = this.drafts.get(this.recordId()) ?? stored;
      this.drafts.set(this.recordId(), { text: this.textControl.value, people: this.taggedData(), photo }, stored);
    });
  }

  protected mention(people: readonly TaggedPerson[]): void {
    this.taggedData.set(people);
    this.mentions.next();
  }

  protected cancel(): void {
    this.drafts.delete(this.recordId());
    this.overlay.close();
  }

  protected submit(): void {
    if (!this.canSubmit() || this.sending()) return;
    if (this.isPosted()) {
      this.cancel();
      return;
    }
    this.sending.set(true);
    this.mergeStoredChanges()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        // If the field now contains another device's text too, doesn't send yet, so that the user can merge the texts.
        next: (isReady) => (isReady ? this.send() : this.sending.set(false)),
        error: (error: unknown) => {
          this.toasts.errorUnlessShown(error);
          this.sending.set(false);
        },
      });
  }

  /** Merges changes from another device into the field. Emits whether the text can be sent. */
  private mergeStoredChanges(): Observable<boolean> {
    const refetchHtml = this.refetchHtml();
    if (!refetchHtml) return of(true);
    return this.drafts
      .readAndRebase(this.recordId(), { read: refetchHtml, fallback: this.initialHtml(), contentOf: storedIn })
      .pipe(
        map(({ current, hasClash }) => {
          this.show(this.drafts.get(this.recordId()) ?? storedIn(current));
          return !hasClash;
        }),
      );
  }

  private show({ text, people }: PostDraft): void {
    this.taggedData.set(people);
    if (text !== this.textControl.value) this.textControl.setValue(text);
  }

  private send(): void {
    const text = this.html();
    const draft = this.drafts.get(this.recordId());
    const sent = draft && { ...draft, sentAfter: this.newestId() };
    if (sent) this.drafts.set(this.recordId(), sent);
    // The server may store this text although the response is lost. `onSend` keeps the app from mistaking the stored
    // text for another device's.
    if (sent && this.refetchHtml()) this.drafts.onSend(this.recordId(), { ...sent, text });
    // Stays subscribed after the dialog has closed, because the draft depends on the outcome.
    this.feed
      .submit((submission) => this.submitAction()(text, submission))
      .subscribe((isStored) => {
        if (isStored && sent) this.drafts.onSaved(this.recordId(), sent);
        // If "Cancel" has deleted the draft during the request, and the request has failed, restores the draft. But
        // keeps a new draft that the user has begun meanwhile.
        else if (sent && [undefined, this.initialHtml()].includes(this.drafts.get(this.recordId())?.text))
          this.drafts.set(this.recordId(), sent, storedIn(this.initialHtml()));
        if (this.destroyRef.destroyed) return;
        if (isStored) this.overlay.close();
        else this.sending.set(false);
      });
  }

  private html(): string {
    return transformDataToHtml(this.text(), this.taggedData());
  }
}
