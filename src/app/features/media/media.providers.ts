import type { Provider } from '@angular/core';
import { provideActionRunner } from '@core/actions/action-runner';
import { provideEmbeddedElement } from '@core/html/embedded-element';
import { ActionModel } from '@core/models/api-models';

export function provideMedia(): Provider[] {
  return [
    provideEmbeddedElement({
      selector: 'pv-video',
      load: () => import('./video/ui/video/video.component').then((m) => m.VideoComponent),
    }),
    provideActionRunner(
      ActionModel.ActionEnum.OPENDOCUMENT,
      () => import('./documents/data/documents.service').then((m) => m.DocumentsService),
      (documents, id) => documents.handleDocument(id),
    ),
  ];
}
