import { Component, computed, effect, inject, viewChildren } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { EVENT_BACKGROUND_NAME } from '@shared/business-card/card-styles';
import { BusyDirective } from '@shared/directives/busy.directive';
import { ImageUploadPickerComponent } from '@shared/image-upload-picker/image-upload-picker.component';
import { saveAfterUploads } from '@shared/image-upload-picker/save-after-uploads';
import type { CanComponentDeactivate } from '@shared/page-hooks/can-deactivate.guard';
import { isReloading } from '@shared/page-hooks/is-reloading';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { defaultIfEmpty, distinctUntilChanged, EMPTY, map, switchMap, tap, type Observable } from 'rxjs';
import { BusinessCardsFacadeService } from '../../../data/business-cards-facade.service';
import { UserBusinessCardsEditPageActions } from '../../../data/business-cards.actions';
import { normaliseDesign, generateEditForm, injectCardDraft } from '../../data/edit-form';
import { UserBusinessCardsFacadeService } from '../../data/user-business-cards-facade.service';
import { ColorPickerComponent } from '../../ui/pickers/color-picker.component';
import { controlValue } from '../../ui/pickers/control-value';
import { ImageSelectionPickerComponent } from '../../ui/pickers/image-selection-picker.component';
import { ToggleListComponent } from '../../ui/pickers/toggle-list.component';
import {
  BUSINESS_CARD_BACKGROUND_OPTIONS,
  BUSINESS_CARD_PROFILE_FIELD_OPTIONS,
  BUSINESS_CARD_SOCIAL_FIELD_OPTIONS,
} from './card-options';

@Component({
  selector: 'pv-user-business-cards-edit-page',
  imports: [
    BusinessCardComponent,
    BusinessCardSkeletonComponent,
    BusyDirective,
    ColorPickerComponent,
    ImageSelectionPickerComponent,
    ImageUploadPickerComponent,
    IonButton,
    IonContent,
    LoadStateComponent,
    ToggleListComponent,
    TranslatePipe,
  ],
  templateUrl: './edit-page.component.html',
  styleUrl: './edit-page.component.scss',
})
export class UserBusinessCardsEditPageComponent implements CanComponentDeactivate {
  private readonly cardsFacade = inject(BusinessCardsFacadeService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly pendingActions = inject(PendingActions);
  private readonly cardDraft = injectCardDraft();
  private readonly userCardsFacade = inject(UserBusinessCardsFacadeService);
  /** The stored design with which the form was last filled. */
  private storedDesign?: BusinessCardDesign;

  protected readonly profileOptions = BUSINESS_CARD_PROFILE_FIELD_OPTIONS;
  protected readonly socialOptions = BUSINESS_CARD_SOCIAL_FIELD_OPTIONS;
  protected readonly appName = injectAppName();
  protected readonly card = toSignal(this.cardsFacade.getMyCard());
  protected readonly hasDesignFailed = toSignal(this.cardsFacade.hasDesignFailed());
  protected readonly settings = toSignal(this.userCardsFacade.getAppBusinessCardSettings());
  protected readonly isSending = computed(() => this.pendingActions.has(UserBusinessCardsEditPageActions.saveMyCard));
  protected readonly form = toSignal(
    this.cardsFacade.getMyCardDesign().pipe(
      distinctUntilChanged<BusinessCardDesign | null>(isDeepEqual),
      map((design) => design && this.fillForm(design)),
    ),
    { requireSync: true },
  );
  protected readonly editedDesign = controlValue(this.form);
  private readonly imagePickers = viewChildren(ImageUploadPickerComponent);
  protected readonly formSaver = saveAfterUploads(this.imagePickers, () => this.saveChanges());

  protected readonly backgrounds = computed(() => {
    const src = this.settings()?.custom_app_background;
    return [
      ...(src ? [{ label: 'BUSINESS_CARD_BACKGROUND_OPTION_EVENT', src }] : []),
      ...BUSINESS_CARD_BACKGROUND_OPTIONS,
    ];
  });

  readonly confirmsLogout = true;

  constructor() {
    onPage(() => null, {
      enter: () => this.cardsFacade.dispatch(UserBusinessCardsEditPageActions.enterPage()),
      leave: () => this.cardsFacade.dispatch(UserBusinessCardsEditPageActions.leavePage()),
    });
    const changed$ = toObservable(this.form).pipe(
      switchMap((form) => form?.valueChanges.pipe(map(() => form.getRawValue())) ?? EMPTY),
      takeUntilDestroyed(),
    );
    changed$.subscribe((changed) => this.cardDraft.set('own', normaliseDesign(changed), this.storedDesign));
    // If the card has the event's background, the field contains only the image's name until the settings have loaded.
    // This replaces the name with the image's URL.
    effect(() => {
      const background = this.form()?.controls.background;
      const src = this.settings()?.custom_app_background;
      if (src && background?.value === EVENT_BACKGROUND_NAME) background.setValue(src);
    });
  }

  /**
   * Asks for confirmation if there are unsaved changes or pending uploads. But during a save, the user may open another
   * page without a confirmation, because the next visit restores changes that failed to save. A logout needs a
   * confirmation even then, because it cancels the save.
   */
  canDeactivate(): boolean | Observable<boolean> {
    const isSafe = this.isSending() && !!this.router.currentNavigation();
    const isUnsaved = !!this.cardDraft.get('own') && !isSafe && !isReloading(this.router);
    // There is no form after the login session has ended, because the design is then removed from the store.
    if (!this.form() || !(isUnsaved || this.formSaver.isUploading())) return true;
    return this.dialogs
      .showConfirm({
        title: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE',
        message: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_MESSAGE',
      })
      .pipe(
        tap(() => this.cardDraft.delete('own')),
        defaultIfEmpty(false),
      );
  }

  private fillForm(design: BusinessCardDesign) {
    this.storedDesign = normaliseDesign(design);
    const choices = this.cardDraft.rebase('own', this.storedDesign);
    const isSameBackground = choices.background === this.storedDesign.background;
    return generateEditForm(isSameBackground ? { ...choices, background: design.background } : choices);
  }

  private saveChanges(): void {
    this.cardsFacade.dispatch(UserBusinessCardsEditPageActions.saveMyCard());
  }
}
