/** Universal Analytics, Google Analytics 4 or Hotjar. */
export type TrackingTagType = 'ga' | 'gtag' | 'hotjar';

export interface TrackingTag {
  id: number;
  /** "default" marks the platform's own tags; a tag without a name counts as "client". */
  name?: string | null;
  /** The property, measurement or site id. */
  token: string;
  tag_type: TrackingTagType;
}

export interface TrackerConfig {
  name: string;
  token: string;
}

export const TrackerName = { Default: 'default', Client: 'client' } as const;
