import { StreamStatusEnum, type LiveStreamModuleSettings } from '@features/media/live-stream/data/live-stream.model';
import { outsidePage } from '../../http/outside-page';
import { findByIdOr404, valueOr404, throwHttpError, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { MODULE_IDS } from '../../platform/module-ids';
import { PLAYLIST_HEADERS, playbackTokens, readClip, requirePlaybackToken } from '../videos/playback';
import { broadcastsOf, toCaptionPlaylist, isOnAir, playlistOf } from './broadcasts';
import { captionedStreamsOf, liveStreamsOf, playbackIdOf } from './records';

export function registerLiveStreamEndpoints({ api, site }: Routers): void {
  api.get('/live-streams/', (c) => c.json(liveStreamsOf(c.var.event)));
  api.get('/live-streams/:id/', (c) => c.json(findByIdOr404(liveStreamsOf(c.var.event), c.req.param('id'))));

  api.get('/live-streams/:id/get-playback-tokens/', (c) => {
    const { event } = c.var;
    const stream = findByIdOr404(liveStreamsOf(event), c.req.param('id'));
    // A stream without a session always requires a login. A session's stream requires a login only if the event does.
    if (!stream.agenda_session) requireLogin(c);
    return c.json(playbackTokens(event.platform, playbackIdOf(event, stream)));
  });

  api.get('/modules/:module/livestream/', (c) => {
    if (c.req.param('module') !== String(MODULE_IDS.liveStreams)) throwHttpError(404, 'Not found.');
    const streams = liveStreamsOf(c.var.event).map(({ id }) => id);
    return c.json({ module: MODULE_IDS.liveStreams, streams } satisfies LiveStreamModuleSettings);
  });

  /** A page that simulates the staff's video encoder. Developers begin and end broadcasts here. */
  site.on(['GET', 'POST'], '/outside/encoder/:app/:id', (c) => {
    const event = valueOr404(c.var.platform.findEvent(c.req.param('app')));
    const stream = findByIdOr404(liveStreamsOf(event), c.req.param('id'));
    if (c.req.method === 'POST') {
      stream.status = isOnAir(stream) ? StreamStatusEnum.Idle : StreamStatusEnum.Active;
      event.publish('livestream.update', stream);
    }
    const label = isOnAir(stream) ? 'End the broadcast' : 'Begin the broadcast';
    return c.html(outsidePage(stream.title, `<form method="post"><button>${label}</button></form>`));
  });

  site.get('/streams/:file{clip-\\d\\.vtt}', (c) =>
    c.body('WEBVTT\n\n00:00.000 --> 00:04.000\nWhat the speaker says\n', 200, { 'Content-Type': 'text/vtt' }),
  );

  // As on Mux, a live stream's URL returns a playlist that links to the current broadcast's playlist. Between
  // broadcasts, the stream's URL returns an error. Players can still load the playlists of earlier broadcasts.
  site.get('/streams/:file{(?:live|replay)-[\\w-]+\\.m3u8}', (c) => {
    const file = c.req.param('file');
    const [, app = '', id] = /^\w+-(.+)-(\d+)\./.exec(file) ?? [];
    const event = valueOr404(c.var.platform.findEvent(app));
    const stream = findByIdOr404(liveStreamsOf(event), id);
    if (!stream.stream_url) requirePlaybackToken(c, file.replace('.m3u8', ''));

    const playlist = (content: string | Buffer<ArrayBuffer>) => c.body(content, 200, PLAYLIST_HEADERS);
    const broadcasts = broadcastsOf(event, stream);
    const { broadcast, captions, ...query } = c.req.query();
    if (broadcast) {
      const segments = playlistOf(valueOr404(broadcasts[Number(broadcast)]), event.platform.now().toMillis());
      return playlist(captions ? toCaptionPlaylist(segments) : segments);
    }
    if (file.startsWith('replay-')) return playlist(readClip('clip.m3u8'));
    if (!isOnAir(stream)) throwHttpError(412, 'The live stream is idle.');
    const playlistQuery = new URLSearchParams({ ...query, broadcast: String(broadcasts.length - 1) });
    const captionTrack = `TYPE=SUBTITLES,GROUP-ID="captions",NAME="English",LANGUAGE="en",DEFAULT=YES`;
    const lines = captionedStreamsOf(event).has(stream.id)
      ? [
          `#EXT-X-MEDIA:${captionTrack},URI="${file}?${playlistQuery}&captions=1"`,
          '#EXT-X-STREAM-INF:BANDWIDTH=300000,SUBTITLES="captions"',
        ]
      : ['#EXT-X-STREAM-INF:BANDWIDTH=300000'];
    return playlist(['#EXTM3U', ...lines, `${file}?${playlistQuery}`].join('\n'));
  });
}
