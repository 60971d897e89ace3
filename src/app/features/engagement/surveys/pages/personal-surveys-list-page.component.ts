import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import type { PollGroupSummary } from '../../polls/data/poll.model';
import { SurveysFacadeService } from '../data/surveys-facade.service';
import { PersonalSurveysListPageActions } from '../data/surveys.actions';
import { SurveysListComponent } from '../ui/surveys-list/surveys-list.component';

@Component({
  selector: 'pv-personal-surveys-list-page',
  imports: [BusyDirective, IonButton, ModuleListComponent, SurveysListComponent, TranslatePipe],
  template: `
    <pv-module-list
      emptyMessage="NO_SURVEYS_PERSONAL"
      [status]="view().status"
      [empty]="view().isEmpty"
      (refresh)="onRefresh()"
      (searched)="onSearch($event)"
    >
      <pv-surveys-list [surveys]="view().surveys" (surveyClick)="onSurveyClick($event)" />
    </pv-module-list>
    <div class="footer">
      <ion-button color="accent" [disabled]="!view().canEmail" [pvBusy]="isEmailing()" (click)="onEmailSurveys()">
        <span slot="start" class="material-icons" aria-hidden="true">mail</span>
        {{ 'SURVEYS_EMAIL_PERSONAL' | translate }}
      </ion-button>
    </div>
  `,
  styles: `
    @use 'bars';

    .footer {
      @include bars.buttons;
    }
  `,
})
export class PersonalSurveysListPageComponent {
  private readonly surveys = inject(SurveysFacadeService);
  private readonly pendingActions = inject(PendingActions);
  protected readonly view = toSignal(this.surveys.getPersonalListView(), { requireSync: true });

  constructor() {
    onPage(() => null, {
      enter: () => this.surveys.dispatch(PersonalSurveysListPageActions.enterPage()),
      leave: () => this.surveys.dispatch(PersonalSurveysListPageActions.leavePage()),
    });
  }

  protected onRefresh(): void {
    this.surveys.dispatch(PersonalSurveysListPageActions.refreshPageData());
  }

  protected onSearch(searchTerm: string): void {
    this.surveys.dispatch(PersonalSurveysListPageActions.submitSearch({ searchTerm }));
  }

  protected onSurveyClick(pollGroup: PollGroupSummary): void {
    this.surveys.dispatch(PersonalSurveysListPageActions.selectSurvey({ pollGroup }));
  }

  protected isEmailing(): boolean {
    return this.pendingActions.has(PersonalSurveysListPageActions.emailSurveys);
  }

  protected onEmailSurveys(): void {
    this.surveys.dispatch(PersonalSurveysListPageActions.emailSurveys());
  }
}
