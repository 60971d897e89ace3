import { readFileSync } from 'node:fs';
import type { PlaybackTokens } from '@features/media/video/data/video.model';
import type { Context } from 'hono';
import { throwHttpError } from '../../http/requests';
import type { SiteEnv } from '../../http/routers';
import type { Platform } from '../../platform/platform';
import { unsignedToken } from '../../protocols/json-web-token';

const TOKEN_LIFETIME_SECONDS = 6 * 3600;

export const PLAYLIST_HEADERS = { 'Content-Type': 'application/vnd.apple.mpegurl' };
export const readClip = (name: string) => readFileSync(new URL(`clip/${name}`, import.meta.url));

/** Returns the tokens that a player needs to play and preview the video with this playback id. */
export function playbackTokens(platform: Platform, playbackId: string): PlaybackTokens {
  const exp = platform.now().toUnixInteger() + TOKEN_LIFETIME_SECONDS;
  const token = (aud: string) => unsignedToken({ sub: playbackId, aud, exp });
  return {
    playback_id: playbackId,
    playback_token: token('v'),
    thumbnail_token: token('t'),
    storyboard_token: token('s'),
  };
}

/** Rejects the request, as Mux does, unless its token allows playing this playback id and hasn't expired. */
export function requirePlaybackToken(c: Context<SiteEnv>, playbackId: string): void {
  const { sub, aud, exp } = claimsOf(c.req.query('token'));
  const isValid = sub === playbackId && aud === 'v' && Number(exp) > c.var.platform.now().toUnixInteger();
  if (!isValid) throwHttpError(403, 'The token is not good for this playback id.');
}

function claimsOf(token = ''): Record<string, unknown> {
  try {
    return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()) as Record<string, unknown>;
  } catch {
    return throwHttpError(403, 'The token is malformed.');
  }
}
