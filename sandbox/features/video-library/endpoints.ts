import type { Video } from '@features/media/video/data/video.model';
import type { Context } from 'hono';
import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { RECORDINGS } from '../videos/recordings';
import { videoLikesOf, toVideoRecord, videosOf } from '../videos/records';
import { slugOf, videoLibrariesOf } from './records';

const LIBRARY_PATH = '/modules/:module/videolibrary';

const libraryOf = (c: Context<EventEnv>) => findByIdOr404(videoLibrariesOf(c.var.event), c.req.param('module'));

function videoPage(c: Context<EventEnv>, videos: Video[]) {
  const matches = filterBySearchTerm(videos, c.req.query('search'), (video) => [video.title, video.short_description]);
  return c.json(
    tablePage(
      c,
      matches.map((video) => toVideoRecord(c.var.event, video, c.var.login?.person)),
    ),
  );
}

export function registerVideoLibraryEndpoints({ api }: Routers): void {
  api.get(`${LIBRARY_PATH}/`, (c) => c.json(libraryOf(c).settings));
  api.get(`${LIBRARY_PATH}/sections/table/`, (c) => c.json(tablePage(c, libraryOf(c).sections)));
  api.get(`${LIBRARY_PATH}/videos/table/`, (c) => videoPage(c, libraryOf(c).videos));
  api.get(`${LIBRARY_PATH}/search/`, (c) => videoPage(c, libraryOf(c).videos));

  api.get(`${LIBRARY_PATH}/sections/:slug/videos/table/`, (c) => {
    const { sections, videos } = libraryOf(c);
    const { title_slug } = valueOr404(sections.find((section) => section.title_slug === c.req.param('slug')));
    const ids = RECORDINGS.filter(({ section }) => slugOf(section) === title_slug).map(({ id }) => id);
    return videoPage(
      c,
      videos.filter(({ id }) => ids.includes(id)),
    );
  });

  for (const verb of ['like', 'unlike']) {
    api.post(`/videos/:id/${verb}/`, (c) => {
      const { event } = c.var;
      const person = requirePerson(c);
      const video = findByIdOr404(videosOf(event), c.req.param('id'));
      const like = `${video.id} ${person.id}`;
      if (videoLikesOf(event).delete(like)) video.like_count--;
      if (verb === 'like') {
        videoLikesOf(event).add(like);
        video.like_count++;
      }
      return c.json(toVideoRecord(event, video, person));
    });
  }
}
