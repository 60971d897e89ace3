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

const toPostDraft = (text: string): PostDraft => ({ text, people: transformHtmlToData(text), photo: null });

/** The body of the dialogs for new and existing posts. Closes its dialog when the server has stored the post. */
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
  readonly draftId = input.required<string | number>();
  readonly initialHtml = input.required<string>();
  readonly createSubmitAction = input.required<(text: string, submission: Submission) => Action>();
  /** Set for a stored post: fetches the post's current text, because another device may have changed the text. */
  readonly refetchHtml = input<() => Observable<string>>();
  /** The id of the newest post that is already in the list. Set only for a new post. */
  readonly newestPostId = input<number>();
  /** Whether an earlier attempt has stored the post, even though its response was lost. */
  readonly isPosted = input(false);
  /** The state of the post's photo or video. If 'ready', the text may be empty. */
  readonly attachmentStage = input<'none' | 'adding' | 'ready'>('none');

  private readonly destroyRef = inject(DestroyRef);
  private readonly drafts = injectPostDrafts();
  private readonly feed = inject(ActivityFeedFacadeService);
  protected readonly overlay = inject(OverlayRef);
  private readonly toasts = inject(ToastService);

  protected readonly textControl = new FormControl('', { nonNullable: true });
  private readonly mentionChanges = new Subject<void>();
  protected readonly taggedData = signal<readonly TaggedPerson[]>([]);
  protected readonly isSending = signal(false);
  private readonly text = toSignal(this.textControl.valueChanges, { initialValue: '' });
  protected readonly isTextTooLong = computed(() => this.text().length > MAX_LENGTH);
  protected readonly canSubmit = computed(() => {
    const hasContent = this.attachmentStage() === 'none' ? !!this.text() : this.attachmentStage() === 'ready';
    return hasContent && !this.isTextTooLong();
  });

  constructor() {
    // Shows a draft that is restored while this dialog is open. That happens if the user cancelled a post while it was
    // being sent, reopened the dialog, and the request then failed.
    effect(() => {
      const draft = this.drafts.get(this.draftId());
      if (draft) untracked(() => this.show(draft));
    });
  }

  ngOnInit(): void {
    const stored = toPostDraft(this.initialHtml());
    this.show(this.drafts.rebase(this.draftId(), stored));
    const changes$ = merge(this.textControl.valueChanges, this.mentionChanges);
    changes$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      const { photo } = this.drafts.get(this.draftId()) ?? stored;
      this.drafts.set(this.draftId(), { text: this.textControl.value, people: this.taggedData(), photo }, stored);
    });
  }

  protected mention(people: readonly TaggedPerson[]): void {
    this.taggedData.set(people);
    this.mentionChanges.next();
  }

  protected cancel(): void {
    this.drafts.delete(this.draftId());
    this.overlay.close();
  }

  protected submit(): void {
    if (!this.canSubmit() || this.isSending()) return;
    if (this.isPosted()) {
      this.cancel();
      return;
    }
    this.isSending.set(true);
    this.mergeStoredChanges()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        // If another device has changed the text, the field now contains both versions. Doesn't send yet, so that the
        // user can merge them.
        next: (isReady) => (isReady ? this.send() : this.isSending.set(false)),
        error: (error: unknown) => {
          this.toasts.errorUnlessShown(error);
          this.isSending.set(false);
        },
      });
  }

  /** Merges changes from another device into the field. Emits whether the text can be sent. */
  private mergeStoredChanges(): Observable<boolean> {
    const refetchHtml = this.refetchHtml();
    if (!refetchHtml) return of(true);
    return this.drafts
      .readAndRebase(this.draftId(), { read: refetchHtml, fallback: this.initialHtml(), contentOf: toPostDraft })
      .pipe(
        map(({ current, hasClash }) => {
          this.show(this.drafts.get(this.draftId()) ?? toPostDraft(current));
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
    const draft = this.drafts.get(this.draftId());
    const sent = draft && { ...draft, sentAfter: this.newestPostId() };
    if (sent) this.drafts.set(this.draftId(), sent);
    // The server may store this text even if the response is lost. `onSend` keeps the app from mistaking the stored
    // text for a change on another device.
    if (sent && this.refetchHtml()) this.drafts.onSend(this.draftId(), { ...sent, text });
    // Stays subscribed after the dialog has closed, because the draft depends on the outcome.
    this.feed
      .submit((submission) => this.createSubmitAction()(text, submission))
      .subscribe((isStored) => {
        if (isStored && sent) this.drafts.onSaved(this.draftId(), sent);
        // If "Cancel" has deleted the draft during the request, and the request has failed, restores the draft. But
        // keeps a new draft that the user has begun in the meantime.
        else if (sent && [undefined, this.initialHtml()].includes(this.drafts.get(this.draftId())?.text))
          this.drafts.set(this.draftId(), sent, toPostDraft(this.initialHtml()));
        if (this.destroyRef.destroyed) return;
        if (isStored) this.overlay.close();
        else this.isSending.set(false);
      });
  }

  private html(): string {
    return transformDataToHtml(this.text(), this.taggedData());
  }
}
