import { Component, computed, inject, viewChild, type ElementRef } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { SearchControl } from '@core/data/search/search-control';
import { SEARCH_DEBOUNCE_MS } from '@core/data/search/search.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { PersonActionService } from '@features/people/data/person-action.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { preferredScrollBehavior } from '@shared/scrolling/scroll-behavior';
import { debounceTime, filter, map } from 'rxjs';
import { BusinessCardsFacadeService } from '../../../data/business-cards-facade.service';
import { UserBusinessCardsPageActions } from '../../data/cards-page.actions';
import { UserBusinessCardsFacadeService } from '../../data/user-business-cards-facade.service';
import { BusinessCardReverseComponent } from '../../ui/business-card-reverse.component';
import { ContactSelectedComponent } from '../../ui/contact-selected/contact-selected.component';
import { ContactsListComponent } from '../../ui/contacts-list/contacts-list.component';
import { RequestsListComponent } from '../../ui/requests-list/requests-list.component';

@Component({
  selector: 'pv-user-business-cards-page',
  imports: [
    BusinessCardComponent,
    BusinessCardReverseComponent,
    BusinessCardSkeletonComponent,
    ContactSelectedComponent,
    ContactsListComponent,
    IonButton,
    IonContent,
    RequestsListComponent,
    TranslatePipe,
  ],
  templateUrl: './cards-page.component.html',
  styleUrl: './cards-page.component.scss',
})
export class UserBusinessCardsPageComponent {
  private readonly top = viewChild.required<ElementRef<HTMLElement>>('top');

  protected readonly pageActions = UserBusinessCardsPageActions;
  protected readonly userCardsFacade = inject(UserBusinessCardsFacadeService);
  protected readonly people = inject(PersonActionService);
  protected readonly pendingActions = inject(PendingActions);

  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly myCard = toSignal(inject(BusinessCardsFacadeService).getMyCard());
  protected readonly page = toSignal(this.userCardsFacade.getPage(), { requireSync: true });
  protected readonly otherContacts = toSignal(this.userCardsFacade.getContactsWithoutSelected(), { requireSync: true });
  protected readonly selectedContact = toSignal(this.userCardsFacade.getContactsSelected());
  protected readonly allowedActions = this.people.getAllowedActions(() => this.selectedContact()?.card.profile);
  protected readonly busyWith = computed(() => {
    const contact = this.selectedContact();
    if (!contact) return {};
    const { id, card } = contact;
    return {
      chat: this.people.isOpeningChat(card.profile),
      call: this.people.isCalling(card.profile),
      download: this.pendingActions.has(this.pageActions.downloadContact, { id }),
      deletion: this.pendingActions.has(this.pageActions.deleteContact, { id }),
    };
  });
  /**
   * The list as the user left it, restored after the browser's Back button. A reload could miss the selected contact,
   * which may be far down the list.
   */
  private readonly restoredContacts = keepPageState('contacts', () => this.page().contacts);
  protected readonly contactsSearchControl = new SearchControl(this.restoredContacts()?.search ?? '');

  constructor() {
    onPage(() => null, {
      enter: () => this.userCardsFacade.dispatch(this.pageActions.enterPage({ contacts: this.restoredContacts() })),
      leave: () => this.userCardsFacade.dispatch(this.pageActions.leavePage()),
    });
    // A tap on the notification of a new request opens this page. If the page is already open, the router skips the
    // navigation, and this scrolls to the top, where the request is.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationSkipped),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.top().nativeElement.scrollIntoView({ behavior: preferredScrollBehavior() }));
    this.contactsSearchControl.valueChanges
      .pipe(
        debounceTime(SEARCH_DEBOUNCE_MS),
        map((text) => text.trim()),
        filter((search) => search !== (this.page().contacts.search ?? '')),
        takeUntilDestroyed(),
      )
      .subscribe((search) => this.userCardsFacade.dispatch(this.pageActions.setContactsSearch({ search })));
  }

  protected onContactsSearchClicked(): void {
    // Clears the field. Otherwise, text that is still being debounced would start a search after the field has closed.
    // `endSearch$` clears the search in the store, so the empty field doesn't start another search either.
    this.contactsSearchControl.reset();
    this.userCardsFacade.dispatch(this.pageActions.toggleContactsSearching());
  }
}
