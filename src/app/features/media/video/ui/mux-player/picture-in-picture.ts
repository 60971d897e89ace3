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

/** A video that was returned from its window while playing, until the player on its page continues it. */
export const returnedFromPip = signal<{ page: string; contentId: number | undefined; time?: number } | undefined>(
  undefined,
);

export const pathOf = (url: string) => url.replace(/[?#].*/, '');

/** The video in the window. `document.pictureInPictureElement` may be null once the video's page is closed. */
let pipMedia: PlayerMedia | undefined;

/** Whether a video plays in a window of its own. */
export const isPipPlaying = () => !!pipMedia && !pipMedia.paused;

/** Keeps a video playing in its own window after its page has gone, and so outlives the component that made it. */
export class PictureInPicture {
  private active = false;
  private logoutSubscription?: Subscription;
  /** Its player, if that is kept in the document without its page. */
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

    // The element passes events on only while it is in the document.
    media.nativeEl.addEventListener('enterpictureinpicture', () => {
      this.active = true;
      pipMedia = media;
      this.logoutSubscription = logout$.subscribe(() => {
        media.pause();
        document.exitPictureInPicture().catch(console.warn);
      });
    });
    media.nativeEl.addEventListener('play', () => {
      // `PlaybackRecovery` ends with the page. So after a long pause, this jumps to the live edge.
      if (!isOnPage() && hasGap(media)) media.currentTime = media.seekable.end(0);
    });
    media.nativeEl.addEventListener('leavepictureinpicture', () => {
      this.active = false;
      if (pipMedia === media) pipMedia = undefined;
      this.logoutSubscription?.unsubscribe();
      // In Firefox, another video takes the window some moments after this event.
      const delay = this.player ? 1000 : 0;
      // Closing the window pauses the video, but only after this event. One that still plays then goes on in its page.
      setTimeout(() => {
        if (this.active || isOnPage()) return;
        // If another video has taken the window, nobody has asked for this one's page.
        if (!media.paused && !document.pictureInPictureElement) {
          const { currentTime: time, duration } = media;
          const page = pathOf(playbackRoute);
          returnedFromPip.set({ page, contentId, ...(duration < Infinity && { time }) });
          if (!isAtOrBelow(router.url, page)) void router.navigateByUrl(playbackRoute);
        }
        // There is a new player on the page. This one would play on unseen.
        unload();
        this.player?.remove();
      }, delay);
    });
  }

  /**
   * Firefox takes the window from a video that leaves the document. It stays open if the player is back at once, out of
   * sight, and asks for it again, which the tap that led away allows.
   */
  private async keepPlayer(): Promise<void> {
    // The player is still being taken out.
    await Promise.resolve();
    const player = (this.media.getRootNode() as ShadowRoot).host as HTMLElement;
    player.style.display = 'none';
    document.body.append(player);
    await this.media.requestPictureInPicture().catch(() => this.media.pause());
    this.player = player;
  }

  /** The browser may refuse, or not know the feature; the video then plays on where it is. */
  async enter(): Promise<void> {
    try {
      if (!this.active) await this.media.requestPictureInPicture();
    } catch (error) {
      console.warn(error);
    }
  }
}
