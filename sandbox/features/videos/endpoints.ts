import type { CreatedVideo } from '@core/data/upload/upload.model';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { PLAYLIST_HEADERS, playbackTokens, readClip, requirePlaybackToken } from './playback';
import { newVideo, pendingUploadsOf, toVideoRecord, videosOf } from './records';

export function registerVideoEndpoints({ api, site }: Routers): void {
  api.get('/videos/:id{\\d+}/', (c) =>
    c.json(toVideoRecord(c.var.event, findByIdOr404(videosOf(c.var.event), c.req.param('id')), c.var.login?.person)),
  );

  api.get('/videos/:id/playback-ids/', (c) => {
    requireLogin(c);
    const { id } = findByIdOr404(videosOf(c.var.event), c.req.param('id'));
    return c.json(pendingUploadsOf(c.var.event).has(id) ? [] : [{ playback_id: `recording-${id}` }]);
  });

  api.get('/videos/:id/playback-ids/:playbackId/get-playback-tokens/', (c) => {
    requireLogin(c);
    const { id } = findByIdOr404(videosOf(c.var.event), c.req.param('id'));
    const playbackId = c.req.param('playbackId');
    if (playbackId !== `recording-${id}`) throwHttpError(404, 'Not found.');
    return c.json(playbackTokens(c.var.platform, playbackId));
  });

  api.post('/videos/', async (c) => {
    requireLogin(c);
    const { event } = c.var;
    const video = newVideo(event, event.nextId(), await readBody(c, { title: 'string' }));
    videosOf(event).push(video);
    pendingUploadsOf(event).set(video.id, { receivedBytes: 0 });
    const upload_url = `${event.platform.apiOrigin}/video-uploads/${event.name}/${video.id}`;
    return c.json({ id: video.id, upload_url } satisfies CreatedVideo, 201);
  });

  site.put('/video-uploads/:app/:id', async (c) => {
    const event = valueOr404(c.var.platform.findEvent(c.req.param('app')));
    const uploads = pendingUploadsOf(event);
    const { id } = findByIdOr404(videosOf(event), c.req.param('id'));
    const upload = uploads.get(id);
    // If no upload is pending, this is the last chunk of a complete upload. The client has resent it, because it got no
    // response.
    if (!upload) return c.body(null, 200);
    const [first = 0, last = 0, total = 0] = c.req.header('Content-Range')?.match(/\d+/g)?.map(Number) ?? [];
    const { byteLength } = await c.req.arrayBuffer();
    // Reject a chunk that would leave a gap. But accept a chunk that was received before, because the client resends a
    // chunk if it got no response.
    if (first > upload.receivedBytes || first + byteLength !== last + 1)
      throwHttpError(400, 'The chunk is out of place.');
    upload.receivedBytes = last + 1;
    if (upload.receivedBytes < total) return c.body(null, 308, { Range: `bytes=0-${last}` });
    uploads.delete(id);
    return c.body(null, 200);
  });

  site.get('/streams/:file{recording-\\d+\\.m3u8}', (c) => {
    requirePlaybackToken(c, c.req.param('file').replace('.m3u8', ''));
    return c.body(readClip('clip.m3u8'), 200, PLAYLIST_HEADERS);
  });

  site.get('/streams/:file{clip-(?:init|[0-2])\\.mp4}', (c) =>
    c.body(readClip(c.req.param('file')), 200, { 'Content-Type': 'video/mp4' }),
  );
}
