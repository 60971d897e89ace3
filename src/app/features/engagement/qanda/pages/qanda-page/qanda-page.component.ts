import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  linkedSignal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { OutgoingMessagesComponent } from '@shared/outgoing-messages/outgoing-messages.component';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { PageComponent } from '@shared/page/page.component';
import { PageWindowComponent } from '@shared/scrolling/page-window.component';
import { exhaustMap, filter, Subject, tap } from 'rxjs';
import { QandaFacadeService } from '../../data/qanda-facade.service';
import { QandaPageActions } from '../../data/qanda.actions';
import type { QandaSession } from '../../data/qanda.model';
import { QandaService } from '../../data/qanda.service';
import { AskQuestionButtonComponent } from '../../ui/ask-question-button/ask-question-button.component';
import { AskQuestionFormComponent } from '../../ui/ask-question-form/ask-question-form.component';
import { QuestionListComponent } from '../../ui/question-list/question-list.component';

@Component({
  selector: 'pv-qanda-page',
  imports: [
    AskQuestionButtonComponent,
    AskQuestionFormComponent,
    IonButton,
    IonContent,
    LoadingSpinnerComponent,
    OutgoingMessagesComponent,
    PageComponent,
    PageWindowComponent,
    QuestionListComponent,
    TranslatePipe,
  ],
  templateUrl: './qanda-page.component.html',
  styleUrl: './qanda-page.component.scss',
})
export class QandaPageComponent {
  private readonly facade = inject(QandaFacadeService);
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OverlayService);
  private readonly qandaService = inject(QandaService);
  private readonly inlineControl = viewChild<ElementRef<HTMLElement>>('inlineControl');

  protected readonly qandaId = onDetailPage('qandaId', {
    enter: (qandaId) => this.facade.dispatch(QandaPageActions.enterPage({ qandaId })),
    leave: () => this.facade.dispatch(QandaPageActions.leavePage()),
  });
  protected readonly view = toSignal(this.facade.getPageView());
  private readonly visibleQuestions = computed(() => this.view()?.bundles.map(({ question }) => question) ?? []);
  protected readonly pendingQuestions = computed(() =>
    this.qandaService.inFlight(this.qandaId(), this.visibleQuestions()),
  );
  protected readonly isInlineFormOpen = linkedSignal({ source: this.qandaId, computation: () => false });
  protected readonly askDialogRequests = new Subject<QandaSession>();

  constructor() {
    this.askDialogRequests
      .pipe(
        exhaustMap((qanda) => this.askInDialog(qanda)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  protected toggleInlineForm(): void {
    this.isInlineFormOpen.update((isOpen) => !isOpen);
    // Scrolls to the form, because on a small screen, most of it would be below the screen's lower edge.
    afterNextRender(() => this.inlineControl()?.nativeElement.scrollIntoView({ block: 'nearest' }), {
      injector: this.injector,
    });
  }

  protected submitInline(): void {
    this.submit(this.qandaId());
    this.isInlineFormOpen.set(false);
    this.inlineControl()?.nativeElement.querySelector('button')?.focus();
  }

  protected vote(questionId: number): void {
    this.facade.dispatch(QandaPageActions.submitVote({ qandaId: this.qandaId(), questionId }));
  }

  protected scrollTo(position: ScrollPosition): void {
    this.facade.dispatch(QandaPageActions.scrollTo({ position }));
  }

  protected goToLogin(): void {
    this.facade.dispatch(QandaPageActions.goToLogin());
  }

  private askInDialog(qanda: QandaSession) {
    const qandaId = this.qandaId();
    return this.overlays
      .openModal({
        component: () => import('../../ui/ask-question-dialog.component').then((m) => m.AskQuestionDialogComponent),
        inputs: { qanda },
        label: 'QANDA_ASK_QUESTION_HEADER',
      })
      .pipe(
        filter(Boolean),
        tap(() => this.submit(qandaId)),
      );
  }

  private submit(qandaId: number): void {
    for (const question of this.qandaService.startSending(qandaId, this.visibleQuestions()))
      this.facade.dispatch(QandaPageActions.submitQuestion({ qandaId, question }));
  }
}
