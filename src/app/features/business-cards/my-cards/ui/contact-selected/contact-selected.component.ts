import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import type { BusinessCardRequest } from '../../../data/business-card.model';
import { GlyphButtonComponent } from '../../../ui/glyph-button.component';
import { UserBusinessCardsPageActions } from '../../data/cards-page.actions';
import { injectContactDrafts } from '../../data/contact-drafts';

/** The selected contact's card with its buttons, or a placeholder while the contacts load. */
@Component({
  selector: 'pv-user-business-cards-contact-selected',
  imports: [BusinessCardComponent, BusinessCardSkeletonComponent, GlyphButtonComponent, UnsavedChangesComponent],
  templateUrl: './contact-selected.component.html',
  styleUrl: './contact-selected.component.scss',
})
export class ContactSelectedComponent {
  protected readonly pageActions = UserBusinessCardsPageActions;
  protected readonly drafts = injectContactDrafts();
  protected readonly pendingActions = inject(PendingActions);

  readonly selected = input<BusinessCardRequest>();
  readonly canChat = input(false);
  readonly canVideoCall = input(false);
  /** Which actions are pending for the selected contact. */
  readonly busyWith = input<Partial<Record<'chat' | 'call' | 'download' | 'deletion', boolean>>>({});

  readonly chatClicked = output();
  readonly phoneClicked = output();
  readonly emailClicked = output();
  readonly videoCallClicked = output();
  readonly notesClicked = output();
  readonly downloadClicked = output();
  readonly deleteClicked = output();

  /** At most one contact. An array, so that `@for` animates the previous card out and the next one in. */
  protected readonly visibleContacts = computed(() => [this.selected()].filter((contact) => !!contact));
  protected readonly enterAnimation = linkedSignal<BusinessCardRequest | undefined, string>({
    source: this.selected,
    computation: (_, previous) => (previous?.source ? 'scale-in' : 'pv-fade-in'),
  });

  protected offers(field: 'phone' | 'email'): boolean {
    const card = this.selected()?.card;
    return !!(card?.profile[field] && card.design.profile_fields?.includes(field));
  }
}
