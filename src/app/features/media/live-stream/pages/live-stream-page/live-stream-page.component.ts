import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { TitleService } from '@core/routing/title.service';
import { filterNotNull } from '@core/streams/filter-not-null';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { distinctUntilChanged, merge, ReplaySubject, scan, skip, startWith, switchMap, tap } from 'rxjs';
import { MuxPlayerComponent } from '../../../video/ui/mux-player/mux-player.component';
import { LiveStreamPlaybackService, type LiveStreamPlayback } from '../../data/live-stream-playback.service';
import { LiveStreamStatusComponent } from '../../ui/live-stream-status/live-stream-status.component';

const NOTHING_YET: LiveStreamPlayback = {};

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
  private readonly playback = inject(LiveStreamPlaybackService);
  private readonly settings$ = inject(AppCoreFacadeService).getAppSettings().pipe(filterNotNull());
  private readonly titles = inject(TitleService);

  /** A tap may come before the player does. The browser honours it for five seconds. */
  protected readonly pipRequests = new ReplaySubject<void>(1, 5000);
  protected readonly view = toSignal(
    inject(ActivatedRoute).paramMap.pipe(switchMap((params) => this.follow(parseId(params.get('streamId')) ?? NaN))),
    { requireSync: true },
  );

  private follow(streamId: number) {
    return this.settings$.pipe(
      distinctUntilChanged((previous, current) => previous.url_name === current.url_name),
      switchMap(({ url_name }) =>
        merge(
          this.playback.load(url_name, streamId),
          this.settings$.pipe(
            skip(1),
            switchMap(() => this.playback.refresh(url_name, streamId)),
          ),
        ),
      ),
      tap(({ stream }) => {
        if (stream) this.titles.setPageTitle(stream.title);
      }),
      scan((held, arrived) => ({ ...held, ...arrived }), NOTHING_YET),
      startWith(NOTHING_YET),
    );
  }
}
