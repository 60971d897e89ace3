import type { Provider } from '@angular/core';
import { ActionModel } from '@core/api/models/api-models';
import { provideEmbeddedElement } from '@core/content/html/embedded-element';
import { provideActionRunner } from '@core/navigation/organiser-actions/action-runner';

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
