import { signal } from '@angular/core';
import { isAtOrBelow } from '@core/routing/is-at-or-below';
import type { Observable, Subscription } from 'rxjs';
import { hasGap, type PlayerMedia } from './playback-recovery';

interface PipOptions {
  router: { url: string; navigateByUrl(url: string): Promise<boolean> };
  playbackRoute: string;
  contentId: number | undefined;
  logout$: Observable<unknown>;
}

/**
 * The video that was still playing when its picture-in-picture window closed. Reset when the player on the video's page
 * continues it.
 */
export const videoReturnedFromPip = signal<{ page: string; contentId: number | undefined; time?: number } | undefined>(
  undefined,
);

export const pathOf = (url: string) => url.replace(/[?#].*/, '');

/**
 * The video in picture-in-picture. It is stored here because `document.pictureInPictureElement` may be null once the
 * user has left the video's page.
 */
let pipMedia: PlayerMedia | undefined;

export const isPipPlaying = () => !!pipMedia && !pipMedia.paused;

/**
 * Keeps a video playing in picture-in-picture after the user has left its page. So this object outlives the component
 * that creates it.
 */
export class PictureInPicture {
  private active = false;
  private logoutSubscription?: Subscription;
  /** The player element, once `keepPlayer` has moved it from the video's page to the document's body. */
  private player?: Element;

  constructor(
    readonly media: PlayerMedia,
    { router, playbackRoute, contentId, logout$ }: PipOptions,
  ) {
    const unload = media.unload.bind(media);
    media.unload = () => {
      if (!this.active) unload();
      else if (document.pictureInPictureElement === null) void this.keepPlayer();
    };
    const isOnPage = () => media.isConnected && !this.player;

    // Listens to the native element, because `media` forwards events only while it is in the document.
    media.nativeEl.addEventListener('enterpictureinpicture', () => {
      this.active = true;
      pipMedia = media;
      this.logoutSubscription = logout$.subscribe(() => {
        media.pause();
        document.exitPictureInPicture().catch(console.warn);
      });
    });
    media.nativeEl.addEventListener('play', () => {
      // After a long pause, seeks to the live edge. `PlaybackRecovery` doesn't do so here, because it stops when the
      // user leaves the page.
      if (!isOnPage() && hasGap(media)) media.currentTime = media.seekable.end(0);
    });
    media.nativeEl.addEventListener('leavepictureinpicture', () => {
      this.active = false;
      if (pipMedia === media) pipMedia = undefined;
      this.logoutSubscription?.unsubscribe();
      // Waits in Firefox, where a video that replaces this one enters the window only some time after this event.
      const delay = this.player ? 1000 : 0;
      // If the user closes the window, the browser pauses the video, but only after this event. If the user clicks the
      // window's "Back to tab" button instead, the video still plays after the delay.
      setTimeout(() => {
        if (this.active || isOnPage()) return;
        // Opens the video's page, unless another video has replaced this one in the window.
        if (!media.paused && !document.pictureInPictureElement) {
          const { currentTime: time, duration } = media;
          const page = pathOf(playbackRoute);
          videoReturnedFromPip.set({ page, contentId, ...(duration < Infinity && { time }) });
          if (!isAtOrBelow(router.url, page)) void router.navigateByUrl(playbackRoute);
        }
        // Stops this player, because the user has left its page, and the video would continue invisibly.
        unload();
        this.player?.remove();
      }, delay);
    });
  }

  /**
   * Keeps the window open in Firefox, which closes it when the video leaves the document. Puts the player back into the
   * document, hidden, and requests the window again. The browser permits that because of the tap that opened another
   * page.
   */
  private async keepPlayer(): Promise<void> {
    // Waits until the player has been removed from the document.
    await Promise.resolve();
    const player = (this.media.getRootNode() as ShadowRoot).host as HTMLElement;
    player.style.display = 'none';
    document.body.append(player);
    await this.media.requestPictureInPicture().catch(() => this.media.pause());
    this.player = player;
  }

  /** If the browser rejects or doesn't support picture-in-picture, the video continues on the page. */
  async enter(): Promise<void> {
    try {
      if (!this.active) await this.media.requestPictureInPicture();
    } catch (error) {
      console.warn(error);
    }
  }
}
