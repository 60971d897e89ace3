import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';

@Service()
export class ImageViewerService {
  private readonly overlays = inject(OverlayService);

  show(imageUrl: string): void {
    this.overlays
      .openModal({
        component: () => import('./image-viewer.component').then((file) => file.ImageViewerComponent),
        inputs: { imageUrl },
        label: 'SHARED_PICTURE',
        cssClass: 'image-viewer',
      })
      .subscribe();
  }
}
