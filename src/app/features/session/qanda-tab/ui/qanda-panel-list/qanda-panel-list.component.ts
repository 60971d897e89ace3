import { Component, input, output } from '@angular/core';
import type { QandaQuestion, QandaQuestionBundle, QandaSession } from '@features/engagement/qanda/data/qanda.model';
import { TranslatePipe } from '@ngx-translate/core';
import { StableLabelDirective } from '@shared/directives/stable-label.directive';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';

@Component({
  selector: 'pv-qanda-panel-list',
  imports: [DateFormatPipe, StableLabelDirective, TranslatePipe],
  templateUrl: './qanda-panel-list.component.html',
  styleUrl: './qanda-panel-list.component.scss',
})
export class QandaPanelListComponent {
  readonly qanda = input.required<QandaSession>();
  readonly bundles = input.required<readonly QandaQuestionBundle[]>();
  readonly voteClicked = output<number>();

  protected asker({ display_name, company }: QandaQuestion): string {
    const { display_names, display_company_name } = this.qanda();
    return [display_names && display_name, display_company_name && company].filter(Boolean).join(' · ');
  }
}
