import { Component, inject, input, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import { QandaService } from '@features/engagement/qanda/data/qanda.service';
import { TranslatePipe } from '@ngx-translate/core';
import { OutgoingMessagesComponent } from '@shared/outgoing-messages/outgoing-messages.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageWindowComponent } from '@shared/scrolling/page-window.component';
import { QandaPanelStoreService } from '../../data/qanda-panel-store.service';
import { QandaPanelFooterComponent } from '../qanda-panel-footer/qanda-panel-footer.component';
import { QandaPanelListComponent } from '../qanda-panel-list/qanda-panel-list.component';

/** A session's Q&A tab. `qandaId` must not change: create a new panel for another Q&A. */
@Component({
  selector: 'pv-qanda-panel',
  imports: [
    LoadStateComponent,
    OutgoingMessagesComponent,
    PageWindowComponent,
    QandaPanelFooterComponent,
    QandaPanelListComponent,
    TranslatePipe,
  ],
  providers: [QandaPanelStoreService],
  templateUrl: './qanda-panel.component.html',
  styleUrl: './qanda-panel.component.scss',
})
export class QandaPanelComponent implements OnInit {
  readonly qandaId = input.required<number>();

  protected readonly panelStore = inject(QandaPanelStoreService);
  protected readonly question = new FormControl('', { nonNullable: true });

  constructor() {
    inject(QandaService).drafts.bindControl(this.question, this.qandaId);
  }

  ngOnInit(): void {
    this.panelStore.initialise(this.qandaId());
  }

  protected submit(): void {
    if (this.question.value.trim()) this.panelStore.submitQuestion();
  }
}
