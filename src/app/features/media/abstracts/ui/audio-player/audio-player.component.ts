import { Component, computed, DestroyRef, effect, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { httpUrl } from '@core/content/links/safe-url';
import { SoundFactoryService } from '@core/device/sound/sound-factory.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { TranslatePipe } from '@ngx-translate/core';
import { DurationPipe } from '@shared/pipes/duration.pipe';
import { AudioPlayback } from './audio-playback';

@Component({
  selector: 'pv-audio-player',
  imports: [DurationPipe, TranslatePipe],
  templateUrl: './audio-player.component.html',
  styleUrl: './audio-player.component.scss',
})
export class AudioPlayerComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(OverlayService);
  private readonly sounds = inject(SoundFactoryService);
  private readonly toast = inject(ToastService);

  readonly audioSource = input.required<string>();
  /** A translation key. */
  readonly label = input<string>();

  protected readonly playback = computed(
    () =>
      new AudioPlayback(this.sounds.createStreamedSound(httpUrl(this.audioSource()) ?? ''), (message) =>
        this.toast.error(message),
      ),
  );
  /** The knob's position in percent while the user drags it. */
  protected readonly draggedPercent = signal<number | undefined>(undefined);
  protected readonly progress = computed(() => {
    const { position, duration } = this.playback();
    return this.draggedPercent() ?? Math.min(100, ((position() ?? 0) / (duration() ?? Infinity)) * 100);
  });
  protected readonly knobTime = computed(() => {
    const { position, duration } = this.playback();
    return this.draggedPercent() === undefined ? position() : Math.round(((duration() ?? 0) * this.progress()) / 100);
  });

  constructor() {
    effect((onCleanup) => {
      const playback = this.playback();
      onCleanup(() => playback.release());
    });
  }

  protected formatOf(seconds: number | undefined): string {
    return (seconds ?? 0) < 3600 ? 'mm:ss' : 'hh:mm:ss';
  }

  protected drag(percent: number): void {
    this.playback().seekStartedDrag();
    this.draggedPercent.set(percent);
  }

  /**
   * Also runs on `pointerup`, because the slider fires no `change` event if the knob returns to its initial position.
   */
  protected drop(): void {
    const percent = this.draggedPercent();
    if (percent !== undefined) this.playback().seekProgressDrop(percent);
    this.draggedPercent.set(undefined);
  }

  protected openVolume(event: Event): void {
    this.overlays
      .openPopover({
        component: () => import('./volume-popover.component').then((m) => m.VolumePopoverComponent),
        inputs: { playback: this.playback() },
        label: 'AUDIO_PLAYER_VOLUME',
        event,
        side: 'top',
        alignment: 'end',
        showBackdrop: false,
        cssClass: 'pv-popover-fit',
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();
  }
}
