import type { InfoPage } from '@features/content/info-pages/data/info-page.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { pictures } from '../../platform/pictures';

/** An info page as the sandbox stores it: `more` contains the ids of the related pages, not their records. */
export type SandboxInfoPage = Omit<InfoPage, 'more'> & { more: number[] };

function page(
  id: number,
  title: string,
  glyph: string,
  panels: Record<string, string>,
  rest: Partial<SandboxInfoPage> = {},
): SandboxInfoPage {
  return {
    id,
    title,
    icon_toggle: 'text',
    icon_text: glyph,
    icon_img: null,
    infobooth_toggle: 'infobooth',
    actions: [],
    banner_img: null,
    content_panels: Object.entries(panels).map(([heading, content]) => ({ title: heading, content })),
    more: [],
    ...rest,
  };
}

// prettier-ignore
export const infoPagesOf = eventState((event) => [
  page(1, 'Getting here', 'tram', {
    'By train and tram': `<p>Harbour Exchange is six minutes on foot from Central Station, or two stops on <b>tram 4</b>. Your badge is a travel pass for all three days.</p><p><a href="/${event.name}/modules/${MODULE_IDS.iframe}">Plan your journey</a></p>`,
    'By bike': '<p>There is guarded parking for 400 bikes on North Quay, open from 07:30 until an hour after the last session.</p>',
  }, { banner_img: pictures(event).scene(21), more: [3, 5] }),
  page(2, 'Wi-Fi and charging', 'wifi', {
    'Getting online': '<p>Join <b>Horizon Guest</b> and enter the code on the back of your badge.</p>',
    Charging: '<p>Lockers with cables stand beside the cloakroom, and every café table has sockets.</p>',
  }),
  page(3, 'Access for everyone', 'accessible', {
    'Moving around': '<ul><li>Every room is step-free; the lift to the Roof Terrace is beside the stairs.</li><li>Harbour Hall has a hearing loop and live captions.</li><li>The Quiet Room is open all day.</li></ul>',
    'Ask us': '<p>Tell the help desk what you need, or <a href="mailto:access@horizon.example">write ahead</a>.</p>',
  }, { more: [5] }),
  page(4, 'Food and drink', 'restaurant', {
    Lunch: '<p>Served on the Expo Floor from 12:30. It is all vegetarian, grown within fifty kilometres, and labelled for allergens.</p>',
  }, { icon_toggle: 'img', icon_img: pictures(event).scene(24) }),
  page(5, 'Floor plan', 'map', {}, { infobooth_toggle: 'actions', actions: [{ id: 51, action: 'OPEN_MAP', value: '1' }] }),
  page(6, 'Code of conduct', 'handshake', {
    'What we expect': '<p>Argue with ideas, never with people. Ask before you take a photo. If something feels wrong, tell anyone in a yellow shirt: we act on every report.</p>',
  }),
]);
