import { inject, Injector, Service } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { firstValueFrom } from 'rxjs';
import { MediaService, type NativeImageOptions } from './media.service';

@Service()
export class MediaMenuService {
  private readonly injector = inject(Injector);
  private readonly media = inject(MediaService);
  private readonly text = injectText();

  /** Lets the user take or select a photo. Resolves to null if the user cancels. */
  async openMediaMenu(options: NativeImageOptions): Promise<File | null> {
    const { ActionSheetController } = await import('@ionic/angular/action-sheet-controller');
    const sheet = await this.injector.get(ActionSheetController).create({
      header: this.text('MEDIA_MENU_HEADER'),
      buttons: [
        { text: this.text('MEDIA_MENU_CAMERA'), icon: 'assets/icons/camera.svg', role: 'camera' },
        { text: this.text('MEDIA_MENU_GALLERY'), icon: 'assets/icons/gallery.svg', role: 'library' },
        { text: this.text('MEDIA_MENU_CANCEL'), icon: 'assets/icons/close.svg', role: 'cancel' },
      ],
    });
    const [{ role }] = await Promise.all([sheet.onWillDismiss(), sheet.present()]);
    if (role !== 'camera' && role !== 'library') return null;
    return firstValueFrom(this.media.getNativeImage(role, options), { defaultValue: null });
  }
}
