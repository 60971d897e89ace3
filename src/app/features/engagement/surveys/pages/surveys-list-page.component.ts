import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import type { PollGroupSummary } from '../../polls/data/poll.model';
import { SurveysFacadeService } from '../data/surveys-facade.service';
import { SurveysListPageActions } from '../data/surveys.actions';
import { SurveysListComponent } from '../ui/surveys-list/surveys-list.component';

@Component({
  selector: 'pv-surveys-list-page',
  imports: [ModuleListComponent, SurveysListComponent],
  template: `
    <pv-module-list
      [status]="view().status"
      [empty]="!view().surveys.length"
      [emptyMessage]="view().isEmpty ? 'SURVEYS_NO_DATA_MESSAGE' : 'NO_SEARCH_RESULTS'"
      (refresh)="onRefresh()"
      (searched)="onSearch($event)"
    >
      <pv-surveys-list [surveys]="view().surveys" (surveyClick)="onSurveyClick($event)" />
    </pv-module-list>
  `,
})
export class SurveysListPageComponent {
  private readonly surveys = inject(SurveysFacadeService);
  private readonly moduleId = onModulePage({
    enter: (surveyModuleId) => this.surveys.dispatch(SurveysListPageActions.enterPage({ surveyModuleId })),
    leave: () => this.surveys.dispatch(SurveysListPageActions.leavePage()),
  });

  protected readonly view = toSignal(this.surveys.getListView(), { requireSync: true });

  protected onRefresh(): void {
    this.surveys.dispatch(SurveysListPageActions.refreshPageData({ surveyModuleId: this.moduleId() }));
  }

  protected onSearch(searchTerm: string): void {
    this.surveys.dispatch(SurveysListPageActions.submitSearch({ searchTerm }));
  }

  protected onSurveyClick(pollGroup: PollGroupSummary): void {
    this.surveys.dispatch(SurveysListPageActions.selectSurvey({ pollGroup }));
  }
}
