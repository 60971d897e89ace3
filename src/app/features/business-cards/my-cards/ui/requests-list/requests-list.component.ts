import { Component, inject, input, output } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import type { BusinessCardRequest } from '../../../data/business-card.model';
import { nameParams } from '../../../data/name-params';
import type { OffsetList } from '../../../data/offset-list';
import { UserBusinessCardsPageActions } from '../../data/cards-page.actions';
import { ListHeadingComponent } from '../list-heading.component';
import { BusinessCardThumbnailComponent } from './business-card-thumbnail.component';

@Component({
  selector: 'pv-user-business-cards-requests-list',
  imports: [
    BusinessCardThumbnailComponent,
    BusyDirective,
    IonButton,
    ListHeadingComponent,
    LoadStateComponent,
    ScrollLoaderComponent,
    TranslatePipe,
  ],
  templateUrl: './requests-list.component.html',
  styleUrl: './requests-list.component.scss',
})
export class RequestsListComponent {
  readonly list = input.required<OffsetList<BusinessCardRequest>>();

  readonly acceptClicked = output<BusinessCardRequest>();
  readonly declineClicked = output<BusinessCardRequest>();
  readonly viewProfileClicked = output<BusinessCardRequest>();
  readonly loadMore = output();

  protected readonly pageActions = UserBusinessCardsPageActions;
  protected readonly pendingActions = inject(PendingActions);
  protected readonly nameParams = nameParams;
}
