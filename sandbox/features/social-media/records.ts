import type { SocialMediaModuleSettings, TwitterStatus } from '@features/content/social-media/data/social-media.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { personById } from '../../platform/people';
import { pictures } from '../../platform/pictures';

/** `id_str` is a string, because the ids are too long for a number. Later tweets have higher ids. */
export type SandboxTweet = TwitterStatus & { id_str: string };

const ACCOUNT = 'HorizonCities';

export const socialMediaOf = eventState((): SocialMediaModuleSettings => ({
  id: MODULE_IDS.social,
  facebook_username: 'HorizonCitiesSummit',
  instagram_username: 'horizon.cities',
  linkedin: 'horizon-cities-summit',
  snapchat_username: 'horizonlive',
  twitter_username: ACCOUNT,
  youtube_username: 'HorizonCitiesTV',
  twitter_hashtags: ['#HorizonSummit', '#LiveableCities'],
}));

type Extra = 'photo' | 'photos' | 'video' | 'quote' | 'retweet';

/** Newest first. Author 0 is the event's own account. Other authors are people's ids. */
// prettier-ignore
const TIMELINE: [author: number, text: string, extra?: Extra][] = [
  [0, 'Good morning from the harbour! Day two opens with “Streets for people” in Harbour Hall. #HorizonSummit', 'photo'],
  [1, 'Three capitals, one lesson: try it with paint and planters first, and ask for the concrete later. #HorizonSummit'],
  [0, 'This is the spirit. Who else has a pilot that started with paint? #LiveableCities', 'quote'],
  [0, 'Just hauled 80 kg along the quay on a @Veloway cargo bike &amp; barely noticed. #HorizonSummit', 'retweet'],
  [0, 'Yesterday in a few seconds. Thank you for filling every room. #HorizonSummit', 'video'],
  [3, 'The slides from our heat network session are up, numbers and all: https://t.example/heat #HorizonSummit'],
  [0, 'Ten places left in the fifteen-minute neighbourhood workshop. Bring a pencil: you will redraw a real district. #HorizonSummit'],
  [0, 'Last night’s walking tour of the old town, as seen by you. #LiveableCities', 'photos'],
  [5, 'A street tree is the only infrastructure that gains value as it ages. Still thinking about that one. #LiveableCities'],
  [0, 'Your badge is a travel pass. Tram 4 stops at the door every six minutes. #HorizonSummit'],
  [0, 'Lunch is on the Expo Floor from 12:30, all of it grown within fifty kilometres. #HorizonSummit'],
  [0, 'The Roof Terrace is open, and so is the view. #HorizonSummit', 'photo'],
  [6, 'Came for the night buses, stayed for the argument about parking. Best panel so far. #HorizonSummit'],
  [0, 'Need a pause? The Quiet Room is next to the café and open all day. #HorizonSummit'],
  [0, 'Flood a model district, then save it. The queue at stand 4 is worth it. #LiveableCities'],
  [7, 'Eight storeys of timber, and it smells like a forest. #LiveableCities', 'photo'],
  [0, 'Every keynote has live captions, in the hall and on the stream. #HorizonSummit'],
  [0, 'Registration is open and the coffee is hot. Welcome! #HorizonSummit', 'photo'],
  [0, 'The full programme is out: https://t.example/programme #HorizonSummit'],
];

/**
 * Returns a tweet whose `entities` list the hashtags, mentions and links in the text. Author 0 is the event's own
 * account.
 */
export function newTweet(event: SandboxEvent, serial: number, text: string, author = 0): SandboxTweet {
  const person = author ? personById(event, author) : undefined;
  const all = (pattern: RegExp) => text.match(pattern) ?? [];
  const posted = event.platform.now().minus({ minutes: (TIMELINE.length - serial) * 95 });
  return {
    id_str: String(1_900_000_000_000_000_000n + BigInt(serial)),
    full_text: text,
    created_at: posted.toUTC().toFormat('EEE MMM dd HH:mm:ss ZZZ yyyy', { locale: 'en-US' }),
    retweet_count: (serial * 7) % 23,
    favorite_count: 24 + ((serial * 37) % 140),
    user: {
      name: person ? `${person.first_name} ${person.last_name}` : event.blueprint.title,
      screen_name: person ? `${person.first_name}${person.last_name}`.replace(/\W/g, '') : ACCOUNT,
      profile_image_url_https: person ? person.app_picture || undefined : pictures(event).eventIcon('#4338ca'),
    },
    entities: {
      hashtags: all(/(?<=#)\w+/g).map((tag) => ({ text: tag })),
      user_mentions: all(/(?<=@)\w+/g).map((screen_name) => ({ screen_name })),
      urls: all(/https:\S+/g).map((url) => ({ url, display_url: url.replace('https://t.', 'horizon.') })),
    },
  };
}

export const tweetsOf = eventState((event) =>
  TIMELINE.map(([author, text, extra], index): SandboxTweet => {
    const serial = TIMELINE.length - index;
    const tweet = newTweet(event, serial, text, author);
    if (extra === 'retweet') return { ...tweet, retweeted_status: newTweet(event, serial, text, 2) };
    if (extra === 'quote') return { ...tweet, quoted_status: newTweet(event, serial, TIMELINE[1]?.[1] ?? '', 1) };
    if (!extra) return tweet;

    const url = `https://t.example/m${serial}`;
    const media = (extra === 'photos' ? [0, 20] : [0]).map((offset) => ({
      type: extra === 'video' ? 'video' : 'photo',
      url,
      media_url_https: pictures(event).scene(serial + offset),
      video_info: { variants: [{ url: `${event.platform.thirdPartyOrigin}/outside/clips/highlights.mp4` }] },
    }));
    return { ...tweet, full_text: `${text} ${url}`, extended_entities: { media } };
  }),
);
