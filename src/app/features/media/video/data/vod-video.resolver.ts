import { inject } from '@angular/core';
import { RedirectCommand, Router, type ResolveFn } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { appNameOf } from '@core/routing/app-name-of';
import { MODULE_ROUTE_PATHS, ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { catchError, map, of } from 'rxjs';
import { playbackErrorText } from './playback-error-text';
import { VideoApiService } from './video-api.service';
import { VodFacadeService } from './vod-facade.service';
import { VodActions } from './vod.actions';

/**
 * Opens the page when the video's record has loaded, without waiting for its playback tokens. If the record fails to
 * load, opens the library instead.
 */
export const vodVideoResolver: ResolveFn<true> = (route) => {
  const router = inject(Router);
  const toast = inject(ToastService);
  const vod = inject(VodFacadeService);
  const appName = appNameOf(route);
  const idOf = (param: string) => parseId(route.paramMap.get(param)) ?? NaN;
  const moduleId = idOf(ROUTE_PARAMS.moduleId);

  const video$ = inject(VideoApiService).getVideo(appName, idOf('videoId'));
  return video$.pipe(
    map((video) => {
      vod.dispatch(VodActions.getVideoPlaybackTokens({ video, moduleId }));
      return true as const;
    }),
    catchError((error: unknown) => {
      toast.errorUnlessShown(error, playbackErrorText(error));
      const library = ['/', appName, ROUTE_PATHS.module, moduleId, MODULE_ROUTE_PATHS.videolibrary, 'display'];
      return of(new RedirectCommand(router.createUrlTree(library)));
    }),
  );
};
