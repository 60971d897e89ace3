import { readFileSync } from 'node:fs';
import type { CreatedVideo } from '@core/upload/upload.model';
import { byId, found, readBody, refuse, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { newVideo, pendingUploadsOf, playbackTokens, videoSeenBy, videosOf } from './records';

const readClip = (name: string) => readFileSync(new URL(`clip/${name}`, import.meta.url));

export function videoEndpoints({ api, site }: Routers): void {
  api.get('/videos/:id{\\d+}/', (c) =>
    c.json(videoSeenBy(c.var.event, byId(videosOf(c.var.event), c.req.param('id')), c.var.login?.person)),
  );

  api.get('/videos/:id/playback-ids/', (c) => {
    requireLogin(c);
    const { id } = byId(videosOf(c.var.event), c.req.param('id'));
    return c.json(pendingUploadsOf(c.var.event).has(id) ? [] : [{ playback_id: `recording-${id}` }]);
  });

  api.get('/videos/:id/playback-ids/:playbackId/get-playback-tokens/', (c) => {
    requireLogin(c);
    byId(videosOf(c.var.event), c.req.param('id'));
    return c.json(playbackTokens(c.req.param('playbackId')));
  });

  api.post('/videos/', async (c) => {
    requireLogin(c);
    const { event } = c.var;
    const video = newVideo(event, event.nextId(), await readBody(c, { title: 'string' }));
    videosOf(event).push(video);
    pendingUploadsOf(event).set(video.id, { receivedBytes: 0 });
    const upload_url = `${event.platform.origin}/video-uploads/${event.name}/${video.id}`;
    return c.json({ id: video.id, upload_url } satisfies CreatedVideo, 201);
  });

  site.put('/video-uploads/:app/:id', async (c) => {
    const uploads = pendingUploadsOf(found(c.var.platform.findEvent(c.req.param('app'))));
    const id = Number(c.req.param('id'));
    const upload = found(uploads.get(id));
    const [first, last = 0, total = 0] = c.req.header('Content-Range')?.match(/\d+/g)?.map(Number) ?? [];
    const { byteLength } = await c.req.arrayBuffer();
    if (first !== upload.receivedBytes || first + byteLength !== last + 1) refuse(400, 'The chunk is out of place.');
    upload.receivedBytes = last + 1;
    if (upload.receivedBytes < total) return c.body(null, 308, { Range: `bytes=0-${last}` });
    uploads.delete(id);
    return c.body(null, 200);
  });

  site.get('/streams/:file{[\\w-]+\\.m3u8}', (c) => {
    const { playback_token } = playbackTokens(c.req.param('file').replace('.m3u8', ''));
    if (c.req.query('token') !== playback_token) refuse(403, 'The token is not for this stream.');
    return c.body(readClip('clip.m3u8'), 200, { 'Content-Type': 'application/vnd.apple.mpegurl' });
  });

  site.get('/streams/:file{clip-(?:init|[0-2])\\.mp4}', (c) =>
    c.body(readClip(c.req.param('file')), 200, { 'Content-Type': 'video/mp4' }),
  );
}
