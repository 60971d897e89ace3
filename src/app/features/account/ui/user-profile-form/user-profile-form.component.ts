import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  untracked,
  viewChildren,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import type { SocialInfo } from '@core/api/models/social-info.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { SettingCheckboxComponent } from '@features/auth/ui/setting-checkbox.component';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { IconComponent } from '@shared/icon/icon.component';
import { ImageUploadPickerComponent } from '@shared/image-upload-picker/image-upload-picker.component';
import { saveAfterUploads } from '@shared/image-upload-picker/save-after-uploads';
import { asyncScheduler, startWith, switchMap, throttleTime } from 'rxjs';
import { fieldsOf, type DisplayedEntry } from '../../data/profile/displayed-fields';
import {
  contentOf,
  createProfileForm,
  fillForm,
  injectProfileDraft,
  SOCIAL_MEDIA_SITES,
} from '../../data/profile/profile-form';
import { getProfileProgress } from '../../data/profile/profile-progress';
import { ProfileFieldComponent } from '../profile-field.component';
import { UserProfileProgressComponent } from '../user-profile-progress.component';

const PROGRESS_INTERVAL_MS = 350;

@Component({
  selector: 'pv-user-profile-form',
  imports: [
    BusyDirective,
    IconComponent,
    ImageUploadPickerComponent,
    IonButton,
    ProfileFieldComponent,
    ReactiveFormsModule,
    SettingCheckboxComponent,
    TranslatePipe,
    UserProfileProgressComponent,
  ],
  templateUrl: './user-profile-form.component.html',
  styleUrl: './user-profile-form.component.scss',
})
export class UserProfileFormComponent implements OnInit {
  readonly person = input.required<AuthenticatedPerson>();
  readonly customFields = input.required<readonly DisplayedEntry[]>();
  readonly socialInfo = input.required<readonly SocialInfo[]>();
  readonly peopleVisibility = input<PeopleVisibility>();
  readonly submitting = input(false);
  readonly appName = input.required<string>();
  readonly submitForm = output();

  private readonly destroyRef = inject(DestroyRef);
  private readonly draft = injectProfileDraft();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly lists = computed(() => ({ customFields: this.customFields(), socialInfo: this.socialInfo() }));

  // Creates the form and its fields only once. If the profile changes on the server, only the fields' values are
  // updated.
  protected readonly entries = computed(() => untracked(this.customFields));
  protected readonly form = computed(() => untracked(() => createProfileForm(this.person(), this.lists())));

  private readonly stored = computed(() => contentOf(createProfileForm(this.person(), this.lists())));

  private readonly imagePickers = viewChildren(ImageUploadPickerComponent);
  readonly formSaver = saveAfterUploads(this.imagePickers, () => this.submit());
  protected readonly sites = SOCIAL_MEDIA_SITES;
  protected readonly fieldsOf = fieldsOf;

  private readonly personValue = toSignal(
    toObservable(this.form).pipe(
      switchMap(({ controls: { person } }) => person.valueChanges.pipe(startWith(person.value))),
      throttleTime(PROGRESS_INTERVAL_MS, asyncScheduler, { leading: true, trailing: true }),
    ),
  );
  protected readonly progress = computed(() =>
    getProfileProgress(this.personValue() ?? this.person(), this.peopleVisibility()),
  );

  constructor() {
    effect(() => {
      const stored = this.stored();
      untracked(() => this.draft.rebase('own', stored));
    });
    const showContent = () => fillForm(this.form(), this.draft.get('own') ?? this.stored());
    effect(() => {
      this.draft.get('own');
      this.stored();
      untracked(showContent);
    });
  }

  ngOnInit(): void {
    const form = this.form();
    for (const path of Object.keys(this.stored())) {
      const changes$ = form.get(path)?.valueChanges.pipe(takeUntilDestroyed(this.destroyRef));
      changes$?.subscribe((value: string | boolean) => {
        const content = this.draft.get('own') ?? this.stored();
        this.draft.set('own', { ...content, [path]: value }, this.stored());
      });
    }
  }

  protected onSubmit(): void {
    if (!this.submitting()) this.formSaver.save();
  }

  private submit(): void {
    if (this.form().invalid) this.showFirstError();
    else this.submitForm.emit();
  }

  /** Focuses the first invalid field, which may be far from the sticky Save button. */
  private showFirstError(): void {
    const field = this.host.querySelector<HTMLElement>(
      'input.ng-invalid, pv-rich-text-editor.ng-invalid [contenteditable]',
    );
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ block: 'center' });
  }
}
