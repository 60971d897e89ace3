import { readFileSync } from 'node:fs';
import type { TweetPage } from '@features/content/social-media/data/social-media.model';
import { toString as drawQrCode } from 'qrcode';
import { escapeMarkup, outsidePage } from '../../http/outside-page';
import { findByIdOr404, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { socialMediaOf, tweetsOf } from './records';

const PAGE_SIZE = 10;

function cursor(text: string | undefined): bigint | undefined {
  if (text === undefined) return undefined;
  return /^\d+$/.test(text) ? BigInt(text) : throwHttpError(400, 'That is no cursor.');
}

export function registerSocialMediaEndpoints({ api, site }: Routers): void {
  api.get('/modules/:id/socialmedia/', (c) => c.json(findByIdOr404([socialMediaOf(c.var.event)], c.req.param('id'))));

  api.get('/modules/:id/socialmedia/:list{(?:username|hashtag)-tweets}/', (c) => {
    const { twitter_username, twitter_hashtags } = findByIdOr404([socialMediaOf(c.var.event)], c.req.param('id'));
    const before = cursor(c.req.query('max_id'));
    const after = cursor(c.req.query('since_id'));
    const matching = tweetsOf(c.var.event)
      .filter(({ user, full_text }) =>
        c.req.param('list') === 'username-tweets'
          ? user?.screen_name === twitter_username
          : twitter_hashtags?.some((tag) => full_text?.includes(tag)),
      )
      .filter(({ id_str }) => (before === undefined || BigInt(id_str) < before) && BigInt(id_str) > (after ?? 0n));
    const statuses = matching.slice(0, PAGE_SIZE);
    return c.json({
      statuses,
      max_id: statuses.at(-1)?.id_str ?? null,
      since_id: statuses[0]?.id_str ?? null,
    } satisfies TweetPage);
  });

  site.get('/outside/clips/highlights.mp4', (c) => {
    const pieces = ['init', '0', '1', '2'].map((name) =>
      readFileSync(new URL(`../videos/clip/clip-${name}.mp4`, import.meta.url)),
    );
    return c.body(Buffer.concat(pieces), 200, { 'Content-Type': 'video/mp4' });
  });

  site.get('/outside/social/snapchat/web/deeplink/snapcode', async (c) => {
    const code = await drawQrCode(c.req.query('username') || '?', {
      type: 'svg',
      width: 350,
      color: { light: '#fde047' },
    });
    return c.body(code, 200, { 'Content-Type': 'image/svg+xml' });
  });

  site.get('/outside/social/:network/*', (c) =>
    c.html(outsidePage('Social network', `<p>A stand-in for a page of ${escapeMarkup(c.req.param('network'))}.</p>`)),
  );
}
