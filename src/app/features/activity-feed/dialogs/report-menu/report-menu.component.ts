import { Component, inject, signal } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import { ReportReasonEnum, type ReportReason } from '../../data/report-reason.wire';

@Component({
  selector: 'pv-activity-feed-report-menu',
  imports: [IonButton, ModalComponent, TranslatePipe],
  templateUrl: './report-menu.component.html',
  styleUrl: './report-menu.component.scss',
})
export class ReportMenuComponent {
  readonly overlay = inject<OverlayRef<ReportReason>>(OverlayRef);

  protected readonly selected = signal<ReportReason | undefined>(undefined);
  protected readonly items = [
    { item: ReportReasonEnum.SexuallyInappropriate, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_SEXUALLY_INAPPROPRIATE' },
    { item: ReportReasonEnum.Fake, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_FAKE' },
    { item: ReportReasonEnum.Violent, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_VIOLENT' },
    { item: ReportReasonEnum.Misleading, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_MISLEADING' },
    { item: ReportReasonEnum.Spam, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_SPAM' },
    { item: ReportReasonEnum.NotSure, text: 'ACTIVITY_FEED_REPORT_MENU_ITEM_NOT_SURE' },
  ];
}
