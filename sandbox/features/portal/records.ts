import type { PortalApp } from '@core/app/portal/portal.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { pictures } from '../../platform/pictures';

interface Listing extends Partial<PortalApp> {
  related_app: string;
  /** The first and last day, relative to today. */
  days: [number, number];
}

const LISTINGS: Listing[] = [
  { related_app: 'demo', days: [-1, 1], featured: true },
  {
    related_app: 'tabs',
    days: [12, 14],
    hide_description: true,
    address: 'Canal Quarter, from Wharf Street to the Corn Exchange',
    description: `<p>For three days the Canal Quarter closes to cars and opens to everything else: street
      kitchens, cargo-bike trials, guided walks and a night market along the water.</p>
      <h2>What to expect</h2>
      <ul><li>Forty temporary street designs to walk through and vote on</li>
      <li>Repair stalls and a supervised play street</li><li>Step-free routes between all stages</li></ul>`,
  },
  { related_app: 'private', days: [0, 0] },
  { related_app: 'passcode', days: [40, 46] },
  { related_app: 'rtl', days: [95, 97] },
  { related_app: 'sso', days: [-60, -59] },
  { related_app: 'mfa', days: [-130, -130] },
];

export const portalAppsOf = eventState((event) =>
  LISTINGS.map(({ days, ...listing }, index): PortalApp => {
    const picture = pictures(event).scene(listing.related_app);
    return {
      id: index + 1,
      module: MODULE_IDS.portal,
      app_name: event.platform.event(listing.related_app).blueprint.title,
      list_icon: picture,
      banner: picture,
      featured: false,
      start: event.at(days[0], '08:00'),
      end: event.at(days[1], '22:00'),
      hide_description: false,
      registration_link: listing.description && `${event.platform.thirdPartyOrigin}/outside/registration`,
      ...listing,
    };
  }).filter(({ related_app }) => related_app !== event.name),
);
