import { Component, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { TitleService } from '@core/app/title/title.service';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { Subject } from 'rxjs';
import { MuxPlayerComponent } from '../../../video/ui/mux-player/mux-player.component';
import { LiveStreamApiService } from '../../data/live-stream-api.service';
import { LiveStreamFacadeService } from '../../data/live-stream-facade.service';
import { hasBegun, isOnAir } from '../../data/live-stream-rules';
import { LiveStreamPageActions } from '../../data/live-stream.actions';
import { LiveStreamStatusComponent } from '../../ui/live-stream-status.component';

@Component({
  selector: 'pv-live-stream-page',
  imports: [
    CompileHtmlDirective,
    DateFormatPipe,
    IonButton,
    IonContent,
    LiveStreamStatusComponent,
    LoadingSpinnerComponent,
    MuxPlayerComponent,
    TranslatePipe,
  ],
  templateUrl: './live-stream-page.component.html',
  styleUrl: './live-stream-page.component.scss',
})
export class LiveStreamPageComponent {
  private readonly api = inject(LiveStreamApiService);
  private readonly appName = injectAppName();
  private readonly streams = inject(LiveStreamFacadeService);
  private readonly titles = inject(TitleService);

  protected readonly hasBegun = hasBegun;
  protected readonly isOnAir = isOnAir;
  protected readonly pipRequests = new Subject<void>();
  protected readonly view = toSignal(this.streams.getPage(), { requireSync: true });
  protected readonly fetchNewTokens = () => this.api.renewPlaybackTokens(this.appName(), this.view().stream?.id ?? NaN);

  constructor() {
    onDetailPage('streamId', {
      enter: (streamId) => this.streams.dispatch(LiveStreamPageActions.enterPage({ streamId })),
      leave: () => this.streams.dispatch(LiveStreamPageActions.leavePage()),
    });
    effect(() => {
      const { stream } = this.view();
      if (stream) this.titles.setPageTitle(stream.title);
    });
  }
}
