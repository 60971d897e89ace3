import { Component, inject, input, type OnDestroy, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { QandaService } from '@features/engagement/qanda/data/qanda.service';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/load-state/load-state.component';
import { PageWindowComponent } from '@shared/page-window/page-window.component';
import { QandaPanelStoreService } from '../../data/qanda-panel-store.service';
import { QandaPanelFooterComponent } from '../qanda-panel-footer/qanda-panel-footer.component';
import { QandaPanelListComponent } from '../qanda-panel-list/qanda-panel-list.component';

/** A session's Q&A tab. It shows one Q&A for life: make a new panel for another. */
@Component({
  selector: 'pv-qanda-panel',
  imports: [LoadStateComponent, PageWindowComponent, QandaPanelFooterComponent, QandaPanelListComponent, TranslatePipe],
  providers: [QandaPanelStoreService],
  templateUrl: './qanda-panel.component.html',
  styleUrl: './qanda-panel.component.scss',
})
export class QandaPanelComponent implements OnInit, OnDestroy {
  private readonly qandaService = inject(QandaService);
  private readonly isSameLogin = inject(CurrentLoginService).mark();

  readonly qandaId = input.required<number>();

  protected readonly panel = inject(QandaPanelStoreService);
  protected readonly question = new FormControl('', { nonNullable: true });

  constructor() {
    this.panel.refused.pipe(takeUntilDestroyed()).subscribe(() => this.restoreDraft());
  }

  ngOnInit(): void {
    this.panel.initialise(this.qandaId());
    this.restoreDraft();
  }

  // Rotating the device can change the tab under someone who is typing.
  ngOnDestroy(): void {
    if (this.isSameLogin()) this.qandaService.keepDraft(this.qandaId(), this.question.value);
  }

  protected submit(): void {
    const text = this.question.value;
    if (!text.trim()) return;
    this.question.reset();
    this.panel.submitQuestion(text);
  }

  private restoreDraft(): void {
    this.qandaService.keepDraft(this.qandaId(), this.question.value);
    this.question.setValue(this.qandaService.takeDraft(this.qandaId()));
  }
}
