import { Component, input, output } from '@angular/core';
import { americanOrDeviceLanguage } from '@core/util/text/device-language';
import { TranslatePipe } from '@ngx-translate/core';
import type { QandaQuestion, QandaQuestionBundle, QandaSession } from '../../data/qanda.model';

const ASKED_AT = new Intl.DateTimeFormat(americanOrDeviceLanguage(), { dateStyle: 'short', timeStyle: 'short' });

@Component({
  selector: 'pv-qanda-question-list',
  imports: [TranslatePipe],
  templateUrl: './question-list.component.html',
  styleUrl: './question-list.component.scss',
})
export class QuestionListComponent {
  readonly qanda = input.required<QandaSession>();
  readonly qandaQuestionBundles = input.required<readonly QandaQuestionBundle[]>();
  readonly vote = output<number>();

  protected byline({ display_name, created, company }: QandaQuestion) {
    const { display_names, display_date, display_company_name } = this.qanda();
    const askedAt = Date.parse(created);
    return [
      display_names && display_name,
      display_date && !Number.isNaN(askedAt) && ASKED_AT.format(askedAt),
      display_company_name && company,
    ].filter(Boolean);
  }
}
