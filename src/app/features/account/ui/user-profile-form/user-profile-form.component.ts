import { Component, computed, effect, ElementRef, inject, input, output, untracked, viewChildren } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { SocialInfo } from '@core/models/social-info.model';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { SettingCheckboxComponent } from '@features/auth/ui/setting-checkbox/setting-checkbox.component';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '@shared/icon/icon.component';
import { ImageUploadPickerComponent } from '@shared/image-upload-picker/image-upload-picker.component';
import { saveWithPictures } from '@shared/image-upload-picker/save-with-pictures';
import { asyncScheduler, switchMap, throttleTime } from 'rxjs';
import { fieldsOf, type DisplayedEntry } from '../../data/profile/displayed-fields';
import { changedDetails, changedLinks, changedValues, type ProfileChanges } from '../../data/profile/profile-changes';
import { getProfileProgress } from '../../data/profile/profile-progress';
import { ProfileFieldComponent } from '../profile-field/profile-field.component';
import { UserProfileProgressComponent } from '../user-profile-progress/user-profile-progress.component';
import { createProfileForm, followStored, SOCIAL_MEDIA_SITES } from './profile-form';

const PROGRESS_INTERVAL_MS = 350;

@Component({
  selector: 'pv-user-profile-form',
  imports: [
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
export class UserProfileFormComponent {
  readonly person = input.required<AuthenticatedPerson>();
  readonly customFields = input.required<readonly DisplayedEntry[]>();
  readonly socialInfo = input.required<readonly SocialInfo[]>();
  readonly peopleVisibility = input<PeopleVisibility>();
  readonly submitting = input(false);
  readonly appName = input.required<string>();
  readonly submitForm = output<ProfileChanges>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  // Both are built once. Later inputs change what a submit is compared with, but never what has been typed.
  protected readonly entries = computed(() => untracked(this.customFields));
  protected readonly form = computed(() =>
    untracked(() => createProfileForm(this.person(), this.entries().flatMap(fieldsOf), this.socialInfo())),
  );

  /** What the form would hold if it were built now. */
  private readonly stored = computed(() =>
    createProfileForm(this.person(), this.customFields().flatMap(fieldsOf), this.socialInfo()).getRawValue(),
  );

  private readonly pictures = viewChildren(ImageUploadPickerComponent);
  protected readonly saving = saveWithPictures(this.pictures, () => this.submit());
  protected readonly sites = SOCIAL_MEDIA_SITES;
  protected readonly fieldsOf = fieldsOf;

  private readonly typed = toSignal(
    toObservable(this.form).pipe(
      switchMap((form) => form.controls.person.valueChanges),
      throttleTime(PROGRESS_INTERVAL_MS, asyncScheduler, { leading: true, trailing: true }),
    ),
  );
  protected readonly progress = computed(() =>
    getProfileProgress(this.typed() ?? this.person(), this.peopleVisibility()),
  );

  constructor() {
    let before: ReturnType<typeof this.stored> | undefined;
    effect(() => {
      const stored = this.stored();
      if (before) followStored(untracked(this.form), before, stored);
      before = stored;
    });
  }

  get isDirty(): boolean {
    return this.form().dirty || this.saving.isUploading();
  }

  protected onSubmit(): void {
    if (!this.submitting()) this.saving.save();
  }

  private submit(): void {
    const form = this.form();
    if (form.invalid) {
      this.showFirstError();
      return;
    }

    const { person, socialMedia, customFields } = form.getRawValue();
    const { id } = this.person();
    this.submitForm.emit({
      person: changedDetails(person, this.stored().person),
      socialInfo: changedLinks(socialMedia, this.socialInfo(), id),
      customFieldValues: changedValues(customFields, this.customFields().flatMap(fieldsOf), id),
    });
    form.markAsPristine();
  }

  /** The Save button is always in view, but the field that holds it up may be screens away. */
  private showFirstError(): void {
    const field = this.host.querySelector<HTMLElement>(
      'input.ng-invalid, pv-rich-text-editor.ng-invalid [contenteditable]',
    );
    field?.focus({ preventScroll: true });
    field?.scrollIntoView({ block: 'center' });
  }
}
