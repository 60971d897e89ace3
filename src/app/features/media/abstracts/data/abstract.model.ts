import type { WireValue } from '@core/api/models/api-models';
import type { Document } from '@core/api/models/document.model';
import type { PersonInline } from '@core/people/person-inline.model';
import type { Location } from '@features/maps/data/location.model';

export const AbstractsLayoutEnum = { Masonry: 'display_masonry', Grid: 'display_grid', List: 'display_list' } as const;
export type AbstractsLayout = WireValue<typeof AbstractsLayoutEnum>;

export const AbstractMediaTypeEnum = { Document: 'document', Img: 'image' } as const;

export interface AbstractsModuleSettings {
  module: number;
  display_setting: AbstractsLayout;
  show_views: boolean;
  show_likes: boolean;
}

export interface AbstractTag {
  id: number;
  text: string;
  background_colour: string;
  text_colour: string;
}

/** A poster in a list, with fewer fields than `AbstractSubmission`. */
export interface AbstractRow {
  id: number;
  title: string;
  summary: string;
  authors: PersonInline[];
  presenters: PersonInline[];
  thumbnail: string | null;
  filters: AbstractTag[];
  views: number;
  like_count: number;
}

export interface AbstractSubmission extends AbstractRow {
  /** HTML. */
  description: string;
  /** HTML. */
  citations: string;
  /** `person` is the id of a person, not of a user account. */
  likes: { person: number }[];
  /** Not sent by the server. The app derives it from `likes`. */
  has_liked?: boolean;
  displayed_media_type: WireValue<typeof AbstractMediaTypeEnum>;
  displayed_doc: Document | null;
  displayed_image: string | null;
  displayed_audio: { link: string } | null;
  documents: Document[];
  location: Location | null;
  chat_enabled: boolean;
  qanda: number | null;
  livepoll: number | null;
  /** The id of the feedback survey's poll group. */
  feedbackpoll: number | null;
  notes_enabled: boolean;
}
