import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import type { Document } from '@core/api/models/document.model';
import { I18nService } from '@core/app/i18n/i18n.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { exchangeBusinessCard } from '@core/people/contact.actions';
import { ScheduleListComponent } from '@features/agenda/ui/schedule-list/schedule-list.component';
import { DocumentsListComponent } from '@features/media/documents/ui/documents-list.component';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { SocialMediaComponent } from '@shared/social-media/social-media.component';
import { switchMap } from 'rxjs';
import { PeopleFacadeService } from '../../data/people-facade.service';
import { PeopleDetailActions } from '../../data/people.actions';
import { PersonActionService } from '../../data/person-action.service';
import { CustomFieldsComponent } from '../../ui/custom-fields/custom-fields.component';
import { PersonBusinessCardExchangeComponent } from '../../ui/person-business-card-exchange.component';
import { PersonFooterComponent } from '../../ui/person-footer/person-footer.component';
import { PersonHeaderAction } from '../../ui/person-header/person-header-action';
import { PersonHeaderComponent } from '../../ui/person-header/person-header.component';

const WITHOUT_FOOTER_ACTIONS = { [PersonHeaderAction.Chat]: false, [PersonHeaderAction.VideoCall]: false };

@Component({
  selector: 'pv-person',
  imports: [
    CompileHtmlDirective,
    CustomFieldsComponent,
    DocumentsListComponent,
    IonContent,
    LoadingSpinnerComponent,
    PersonBusinessCardExchangeComponent,
    PersonFooterComponent,
    PersonHeaderComponent,
    ScheduleListComponent,
    SocialMediaComponent,
    TranslatePipe,
  ],
  templateUrl: './person-page.component.html',
  styleUrl: './person-page.component.scss',
})
export class PersonPageComponent {
  private readonly people = inject(PeopleFacadeService);
  private readonly me = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());

  protected readonly pendingActions = inject(PendingActions);
  protected readonly exchangeBusinessCard = exchangeBusinessCard;
  protected readonly detail = toSignal(this.people.getDetail());
  protected readonly agendas = toSignal(this.people.getSessions(), { requireSync: true });
  protected readonly documents = toSignal(
    inject(I18nService).language$.pipe(switchMap((language) => this.people.getDocuments(language))),
    { initialValue: [] },
  );
  protected readonly isWide = toSignal(inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.Large}px)`));
  protected readonly allowedActions = inject(PersonActionService).getAllowedActions(() => this.detail()?.person);
  protected readonly headerActions = computed(() => (this.isWide() ? {} : WITHOUT_FOOTER_ACTIONS));
  protected readonly personalAgenda = computed(() => this.me()?.personal_agenda ?? []);

  constructor() {
    onDetailPage('personId', {
      enter: (personId) => this.people.dispatch(PeopleDetailActions.enterPage({ personId })),
      leave: () => this.people.dispatch(PeopleDetailActions.leavePage()),
    });
  }

  protected exchangeCards(): void {
    this.people.dispatch(PeopleDetailActions.openExchangeBusinessCardModal());
  }

  protected openSession(moduleId: number, sessionId: number): void {
    this.people.dispatch(PeopleDetailActions.agendaItemClick({ moduleId, sessionId }));
  }

  protected openDocument(document: Document): void {
    this.people.dispatch(PeopleDetailActions.documentItemClick({ document }));
  }
}
