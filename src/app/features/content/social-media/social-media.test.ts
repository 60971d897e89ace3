import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import {
  getFacebookIframeConfig,
  getProfileUrl,
  getSnapchatImageUrl,
  getYoutubeIframeUrl,
} from './data/social-media-urls';
import { TwitterPageActions } from './data/social-media.actions';
import type { TwitterStatus } from './data/social-media.model';
import { socialMediaFeature } from './data/social-media.reducer';
import { TwitterPageEffects } from './data/twitter-page.effects';
import { TwitterStatusPipe } from './ui/tweet/twitter-status.pipe';

const aTweet = (full_text: string, rest: Partial<TwitterStatus> = {}): TwitterStatus => ({
  full_text,
  created_at: '',
  retweet_count: 0,
  favorite_count: 0,
  user: { name: '', screen_name: '' },
  ...rest,
});

describe("the networks' URLs", () => {
  it('escape special characters in a user name', () => {
    const name = '@a b&c/d';
    expect(getFacebookIframeConfig(name, { clientWidth: 320, clientHeight: 568 }).url).toBe(
      'https://www.facebook.com/plugins/page.php?href=https%3A%2F%2Fwww.facebook.com%2F@a%20b%26c/d%2F&tabs=timeline' +
        '&small_header=false&width=320&height=500&adapt_container_width=true&hide_cover=false&show_facepile=false&appId',
    );
    expect(getYoutubeIframeUrl(name)).toContain('/embed/?listType=user_uploads&list=@a%20b%26c/d&controls=0');
    expect(getSnapchatImageUrl(name)).toContain('/web/deeplink/snapcode?username=@a%20b%26c/d&type=PNG');
    expect(getProfileUrl('linkedin', name)).toBe('https://www.linkedin.com/company/@a%20b%26c/d/');
  });
});

describe("a tweet's text", () => {
  const tag = (text: string) => `<a href="https://twitter.com/hashtag/${text}">#${text}</a>`;

  it.each<[string, Partial<TwitterStatus>, string]>([
    [
      '#ab #a #a',
      { entities: { hashtags: [{ text: 'ab' }, { text: 'a' }, { text: 'a' }] } },
      `${tag('ab')} ${tag('a')} ${tag('a')}`,
    ],
    [
      '@tom &amp; $EUR',
      { entities: { user_mentions: [{ screen_name: 'tom' }], symbols: [{ text: 'EUR' }] } },
      '<a href="https://twitter.com/tom">@tom</a> &amp; <a href="https://twitter.com/search?q=EUR">$EUR</a>',
    ],
    [
      'https://t.test/"x https://t.test/pic',
      {
        entities: { urls: [{ url: 'https://t.test/"x', display_url: '<b>$&</b>' }] },
        extended_entities: { media: [{ type: 'photo', url: 'https://t.test/pic', media_url_https: '' }] },
      },
      '<a href="https://t.test/&quot;x">&lt;b&gt;$&amp;&lt;/b&gt;</a> ',
    ],
    [
      '<img src=x onerror=go()>javascript:go()',
      { entities: { urls: [{ url: 'javascript:go()', display_url: 'here' }] } },
      'here',
    ],
  ])('links %j', (text, rest, markup) => expect(new TwitterStatusPipe().transform(aTweet(text, rest))).toBe(markup));
});

describe('paging through tweets', () => {
  const feed = { moduleId: 4, mode: 'user' } as const;
  const older = TwitterPageActions.getMoreTweets({ ...feed, direction: 'next' });
  const newer = TwitterPageActions.getMoreTweets({ ...feed, direction: 'previous' });

  function setUp(since_id: string | null) {
    const bed = setUpStore(provideState(socialMediaFeature), provideEffects(TwitterPageEffects));
    bed.dispatch(TwitterPageActions.enterPage(feed));
    bed.respond('/username-tweets/', { statuses: [aTweet('first')], max_id: '9007199254740993', since_id });
    bed.respond('/socialmedia/', { id: 4 });
    const view = () => bed.read(socialMediaFeature.selectTwitterView);
    return { ...bed, view, texts: () => view().tweets.map(({ full_text }) => full_text) };
  }

  it('loads older and newer tweets, and continues after a failed or an empty page', () => {
    const { dispatch, respond, respondWithError, view, texts } = setUp('a&b');
    dispatch(older);
    respondWithError('?max_id=9007199254740993');
    expect(view().pending).toBeUndefined();
    dispatch(older);
    respond('?max_id=9007199254740993', { statuses: [] });
    dispatch(older);
    respond('?max_id=9007199254740993', { statuses: [aTweet('old')], max_id: '1', since_id: '2' });
    dispatch(newer);
    respond('?since_id=a%26b', { statuses: [aTweet('new')], max_id: '8', since_id: '9' });

    expect(texts()).toEqual(['new', 'first', 'old']);
  });

  it('sends no request without both cursors', () => {
    const { dispatch, requests, view } = setUp(null);
    dispatch(older);
    expect(requests('-tweets/')).toEqual([]);
    expect(view().pending).toBeUndefined();
  });

  it('cancels a pending page when another module opens', () => {
    const { dispatch, requests } = setUp('5');
    dispatch(older);
    dispatch(TwitterPageActions.enterPage({ ...feed, moduleId: 5 }));
    expect(requests('max_id')).toEqual([]);
  });
});
