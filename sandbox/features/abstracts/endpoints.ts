import { fileURLToPath } from 'node:url';
import type { AbstractRow } from '@features/media/abstracts/data/abstract.model';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Context } from 'hono';
import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, throwHttpError, requireLogin, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { posterPdf, posterSvg } from './poster';
import { ABSTRACT_TAGS, abstractsSettingsOf, isPortraitPoster, submissionsOf } from './records';
import { STUDIES } from './studies';

const MODULE_PATH = '/modules/:module/abstracts';

function moduleOr404(c: Context<EventEnv>) {
  const settings = abstractsSettingsOf(c.var.event);
  if (c.req.param('module') !== String(settings.module)) throwHttpError(404, 'Not found.');
  return { settings, submissions: submissionsOf(c.var.event) };
}

function rowOf({ id, title, summary, authors, presenters, thumbnail, filters, views, like_count }: AbstractRow) {
  return { id, title, summary, authors, presenters, thumbnail, filters, views, like_count };
}

export function registerAbstractEndpoints({ api, site }: Routers): void {
  api.get(`${MODULE_PATH}/`, (c) => c.json(moduleOr404(c).settings));

  api.get(`${MODULE_PATH}/tags/`, (c) => {
    moduleOr404(c);
    return c.json(ABSTRACT_TAGS);
  });

  api.get(`${MODULE_PATH}/submissions/table/`, (c) => {
    const tags = c.req.queries('tags');
    const tagged = moduleOr404(c).submissions.filter(
      ({ filters }) => !tags || filters.some(({ text }) => tags.includes(text)),
    );
    const matches = filterBySearchTerm(tagged, c.req.query('search'), ({ title, summary }) => [title, summary]);
    return c.json(tablePage(c, matches.map(rowOf)));
  });

  api.get(`${MODULE_PATH}/submissions/:id/`, (c) => {
    const submission = findByIdOr404(moduleOr404(c).submissions, c.req.param('id'));
    submission.views++;
    return c.json(submission);
  });

  for (const verb of ['like', 'unlike']) {
    api.post(`${MODULE_PATH}/submissions/:id/${verb}/`, (c) => {
      const { id } = requirePerson(c);
      const submission = findByIdOr404(moduleOr404(c).submissions, c.req.param('id'));
      submission.likes = submission.likes.filter(({ person }) => person !== id);
      if (verb === 'like') submission.likes.push({ person: id });
      submission.like_count = submission.likes.length;
      return c.body(null, 204);
    });
  }

  api.get('/posters/:id/download/', (c) => {
    requireLogin(c);
    const id = Number(c.req.param('id'));
    const picture = `${c.var.platform.thirdPartyOrigin}/posters/${id}/poster.svg`;
    return c.body(posterPdf(valueOr404(STUDIES[id - 1]), isPortraitPoster(id), picture), 200, {
      'Content-Type': 'application/pdf',
    });
  });

  site.get('/posters/:id/poster.svg', (c) => {
    const id = Number(c.req.param('id'));
    return c.body(posterSvg(valueOr404(STUDIES[id - 1]), isPortraitPoster(id)), 200, {
      'Content-Type': 'image/svg+xml',
    });
  });

  site.get('/posters/commentary.mp3', serveStatic({ path: fileURLToPath(new URL('commentary.mp3', import.meta.url)) }));
}
