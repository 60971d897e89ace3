import { Component, input, output } from '@angular/core';
import type { PollGroupSummary } from '../../../polls/data/poll.model';
import type { SurveyProgress } from '../../data/survey-progress';

@Component({
  selector: 'pv-surveys-list',
  template: `
    <ul class="pv-stack">
      @for (survey of surveys(); track survey.pollGroup.id) {
        @let progress = survey.completed === survey.total ? 'complete' : 'in-progress';
        <li class="pv-card" [class]="'pv-survey-list-item-' + survey.pollGroup.id">
          <span class="survey__badge" aria-hidden="true" [class]="progress"
            ><span class="material-icons">forum</span></span
          >
          <button type="button" class="pv-stretched" (click)="surveyClick.emit(survey.pollGroup)">
            {{ survey.pollGroup.title }}
          </button>
          <span class="survey__count" [class]="progress">{{ survey.completed }}/{{ survey.total }}</span>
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
