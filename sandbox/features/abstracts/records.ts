import {
  AbstractMediaTypeEnum,
  AbstractsLayoutEnum,
  type AbstractsModuleSettings,
  type AbstractSubmission,
  type AbstractTag,
} from '@features/media/abstracts/data/abstract.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { inlinePerson, personById } from '../../platform/people';
import { documentsOf } from '../documents/records';
import { LOCATIONS } from '../maps/locations';
import { POLL_GROUP_IDS } from '../polls/questions';
import { STUDIES, TAGS } from './studies';

export const ABSTRACT_TAGS = TAGS.map(([text, background_colour, text_colour], index): AbstractTag => ({
  id: index + 1,
  text,
  background_colour,
  text_colour,
}));

export const abstractsSettingsOf = eventState((): AbstractsModuleSettings => ({
  module: MODULE_IDS.abstracts,
  display_setting: AbstractsLayoutEnum.Masonry,
  show_views: true,
  show_likes: true,
}));

export const isPortraitPoster = (id: number) => id % 3 === 1;

/** Posters with odd ids are PDFs, and posters with even ids are images. Posters 1 and 2 have an audio commentary. */
export const submissionsOf = eventState((event) =>
  STUDIES.map(({ title, finding, summary, tags }, index): AbstractSubmission => {
    const id = index + 1;
    const { apiOrigin } = event.platform;
    const picture = `${apiOrigin}/posters/${id}/poster.svg`;
    const isPdf = id % 2 === 1;
    const authors = Array.from({ length: 1 + (id % 3) }, (_, place) =>
      inlinePerson(personById(event, 40 + id * 3 + place)),
    );
    const likes = Array.from({ length: (id * 17) % 41 }, (_, place) => ({ person: 10 + place }));
    return {
      id,
      title,
      summary,
      description: `<p><strong>${finding}.</strong> We measured before and after the change, and compared the results
        with similar places where nothing was altered. The effect held across seasons and neighbourhoods.</p>
        <p>Meet the team at the poster wall during lunch.</p>`,
      citations: `<p>${authors.map(({ last_name }) => last_name).join(', ')}. <em>${title}.</em> Proceedings of the
        Horizon Cities Summit, pages ${id * 8} to ${id * 8 + 7}.</p>`,
      authors,
      presenters: id === 8 ? [] : authors.slice(0, 1),
      thumbnail: id === 8 ? null : picture,
      filters: ABSTRACT_TAGS.filter(({ text }) => tags.some((tag) => tag === text)),
      views: 120 + ((id * 97) % 400),
      like_count: likes.length,
      likes,
      displayed_media_type: isPdf ? AbstractMediaTypeEnum.Document : AbstractMediaTypeEnum.Img,
      displayed_doc: isPdf
        ? {
            id: 900 + id,
            name: title,
            mimetype: 'application/pdf',
            icon_toggle: 'icon',
            thumbnail: null,
            link: `${apiOrigin}/api/apps/${event.name}/posters/${id}/download/`,
          }
        : null,
      displayed_image: isPdf ? null : picture,
      displayed_audio: id <= 2 ? { link: `${apiOrigin}/posters/commentary.mp3` } : null,
      documents: documentsOf(event).filter((document) => id === 1 && document.id === 4),
      location: LOCATIONS.expo,
      chat_enabled: false,
      qanda: null,
      livepoll: null,
      feedbackpoll: id === 4 ? null : POLL_GROUP_IDS.abstractFeedback,
      notes_enabled: false,
    };
  }),
);
