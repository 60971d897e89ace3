import { Component, input, output } from '@angular/core';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import type { PollGroupSummary } from '../../../polls/data/poll.model';
import type { SurveyProgress } from '../../data/survey-progress';

@Component({
  selector: 'pv-surveys-list',
  imports: [ListRowComponent],
  template: `
    <ul class="pv-stack">
      @for (survey of surveys(); track survey.pollGroup.id) {
        @let progress = survey.completed === survey.total ? 'complete' : 'in-progress';
        <li [class]="'pv-survey-list-item-' + survey.pollGroup.id" [attr.data-row]="survey.pollGroup.id">
          <pv-list-row [name]="survey.pollGroup.title" (pressed)="surveyClick.emit(survey.pollGroup)">
            <span class="survey__badge pv-thumbnail pv-thumbnail--round" [class]="progress">
              <span class="material-icons">forum</span>
            </span>
            <span rowEnd class="survey__count" [class]="progress">{{ survey.completed }}/{{ survey.total }}</span>
          </pv-list-row>
        </li>
      }
    </ul>
  `,
  styleUrl: './surveys-list.component.scss',
})
export class SurveysListComponent {
  readonly surveys = input.required<SurveyProgress[]>();
  readonly surveyClick = output<PollGroupSummary>();
}
