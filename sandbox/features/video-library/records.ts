import type { Video } from '@features/media/video/data/video.model';
import { VodDisplayTypeEnum, type VodModule, type VodSection } from '@features/media/video/data/vod.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { pictures } from '../../platform/pictures';
import { RECORDINGS } from '../videos/recordings';
import { videosOf } from '../videos/records';

interface VideoLibrary {
  id: number;
  settings: VodModule;
  sections: VodSection[];
  videos: Video[];
}

export const slugOf = (title: string) => title.toLowerCase().replace(/\W+/g, '-');

/** One library for each display mode. The libraries contain the objects of `videosOf`, not copies. */
export const videoLibrariesOf = eventState((event): VideoLibrary[] => {
  const videos = videosOf(event).filter(({ id }) => id === 1 || RECORDINGS.some((recording) => recording.id === id));
  return [
    {
      id: MODULE_IDS.videos,
      settings: {
        display_mode: VodDisplayTypeEnum.Section,
        page_title: 'Summit on demand',
        page_description: 'Every talk, tour and workshop, ready to watch an hour after it ends.',
        header_image: pictures(event).scene(7),
      },
      sections: [...new Set(RECORDINGS.map(({ section }) => section))].map((title) => ({
        title,
        title_slug: slugOf(title),
      })),
      videos,
    },
    {
      id: MODULE_IDS.highlights,
      settings: {
        display_mode: VodDisplayTypeEnum.List,
        page_title: 'Editors’ picks',
        page_description: 'Short on time? Start with the moments that everyone is talking about.',
        header_image: null,
      },
      sections: [],
      videos,
    },
  ];
});
