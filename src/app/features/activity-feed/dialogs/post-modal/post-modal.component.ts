import { Component, computed, effect, inject, input, signal, untracked, viewChild, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { escapeHtml } from '@core/content/html/escape-html';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { UploadImageComponent } from '@shared/upload-image/upload-image.component';
import { timer } from 'rxjs';
import { ActivityFeedFacadeService } from '../../data/activity-feed-facade.service';
import { ActivityFeedPostModalActions, type Submission } from '../../data/activity-feed.actions';
import { injectPostDrafts, isPosted, type PostDraft } from '../../data/post-drafts';
import { UploadVideoComponent } from '../../ui/upload-video.component';
import { PostEditorComponent } from '../post-editor/post-editor.component';

/** A post can contain one photo or one video. `url` and `id` are absent until the upload has ended. */
type Attachment = { kind: 'photo'; url?: string } | { kind: 'video'; preview: string; id?: number };

@Component({
  selector: 'pv-activity-feed-post-modal',
  imports: [LoadingSpinnerComponent, PostEditorComponent, TranslatePipe, UploadImageComponent, UploadVideoComponent],
  templateUrl: './post-modal.component.html',
  styleUrl: './post-modal.component.scss',
})
export class PostModalComponent implements OnInit {
  readonly appUrl = input.required<string>();
  readonly moduleId = input.required<number>();
  readonly initialText = input('');
  readonly uploadImageOnLoad = input(false);
  readonly uploadVideoOnLoad = input(false);

  private readonly drafts = injectPostDrafts();
  private readonly feed = toSignal(inject(ActivityFeedFacadeService).getListView(), { requireSync: true });
  private readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  private readonly toast = inject(ToastService);
  private readonly photoUpload = viewChild.required(UploadImageComponent);
  private readonly videoUpload = viewChild(UploadVideoComponent);
  private readonly attachment = signal<Attachment | undefined>(undefined);

  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly onLoad$ = timer(0);
  protected readonly initialHtml = computed(() => escapeHtml(this.initialText()));
  protected readonly draftId = computed(() => `new in ${this.moduleId()} ${this.initialText()}`);
  protected readonly newestPostId = computed(() => {
    const { status, posts } = this.feed();
    return status === 'loaded' ? Math.max(0, ...posts.map(({ id }) => id)) : undefined;
  });
  protected readonly isPosted = computed(() => {
    const draft = this.drafts.get(this.draftId());
    const ownPosts = this.feed().posts.filter(({ author }) => author?.id === this.person()?.id);
    return !!draft && !this.video() && isPosted(draft, ownPosts);
  });
  protected readonly videoProgress = signal(0);

  protected readonly photo = computed(() => {
    const attachment = this.attachment();
    return attachment?.kind === 'photo' ? attachment : undefined;
  });

  protected readonly video = computed(() => {
    const attachment = this.attachment();
    return attachment?.kind === 'video' ? attachment : undefined;
  });

  protected readonly attachmentStage = computed(() => {
    if (!this.attachment()) return 'none';
    return this.photo()?.url || this.video()?.id ? 'ready' : 'adding';
  });

  protected readonly createSubmitAction = (text: string, submission: Submission) =>
    ActivityFeedPostModalActions.submit({
      ...submission,
      moduleId: this.moduleId(),
      post: { text, photo: this.photo()?.url, video: this.video()?.id },
    });

  constructor() {
    const draftPhoto = computed(() => this.drafts.get(this.draftId())?.photo);
    // Restores the photo if the user cancelled a post while it was being sent, and the request then failed. But keeps a
    // newer photo. Must stay above the next effect, which would remove the photo from a reopened draft.
    effect(() => {
      const url = draftPhoto();
      if (url)
        untracked(() => (this.attachment() ? this.savePhotoInDraft() : this.attachment.set({ kind: 'photo', url })));
    });
    effect(() => {
      this.photo();
      untracked(() => this.savePhotoInDraft());
    });
  }

  ngOnInit(): void {
    if (this.isPosted()) this.drafts.delete(this.draftId());
  }

  protected setPhoto(url?: string): void {
    this.remove();
    this.attachment.set({ kind: 'photo', url });
  }

  protected onAddVideo(videoUrl: string): void {
    this.videoProgress.set(0);
    // The fragment makes all browsers show a still frame before playback.
    this.attachment.set({ kind: 'video', preview: `${videoUrl}#t=0.1` });
  }

  protected uploadVideoSuccess(id: number): void {
    this.attachment.update((attachment) => (attachment?.kind === 'video' ? { ...attachment, id } : attachment));
    this.toast.success('ACTIVITY_FEED_POST_MODAL_TOAST_VIDEO_UPLOADED');
  }

  protected uploadVideoCancelled(): void {
    this.toast.notify('ACTIVITY_FEED_POST_MODAL_TOAST_VIDEO_CANCELLED');
  }

  /**
   * Removes the attachment if it is still uploading, but keeps it if it is ready. Without an `error`, shows no toast,
   * because the user has cancelled, or has already seen a dialog.
   */
  protected onUploadError(error: unknown): void {
    if (this.attachmentStage() === 'adding') this.attachment.set(undefined);
    if (error) this.toast.errorUnlessShown(error);
  }

  protected remove(): void {
    this.photoUpload().cancel();
    this.videoUpload()?.cancel();
    this.attachment.set(undefined);
  }

  private savePhotoInDraft(): void {
    const photo = this.photo()?.url ?? null;
    const blank: PostDraft = { text: this.initialHtml(), people: [], photo: null };
    const { text, people, photo: previousPhoto } = this.drafts.get(this.draftId()) ?? blank;
    if (photo !== previousPhoto) this.drafts.set(this.draftId(), { text, people, photo }, blank);
  }
}
