import type { PlaybackTokens, Video } from './video.model';

export const VodDisplayTypeEnum = { List: 'list', Section: 'section' } as const;

export interface VodModule {
  /** One of `VodDisplayTypeEnum`. With any other value, the library is empty. */
  display_mode: string;
  page_title: string;
  page_description: string;
  header_image: string | null;
}

export interface VodSection {
  title: string;
  title_slug: string;
}

export interface ActiveVideo {
  video: Video;
  playbackTokens: PlaybackTokens;
}
