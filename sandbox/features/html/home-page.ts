import { CAST } from '../../platform/cast';
import type { SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { modulesOf } from '../../platform/modules';
import { pictures } from '../../platform/pictures';

const STYLES = `
.home { max-width: 1040px; margin: auto; padding: 16px; display: grid; gap: 28px; container-type: inline-size }
.home h2 { margin: 0 0 12px }
.home-hero { display: grid; overflow: hidden; border-radius: 20px; background: #191740; color: #fff }
.home-hero img { width: 100%; aspect-ratio: 2.2; object-fit: cover }
.home-hero > div { display: grid; gap: 12px; align-content: center; justify-items: start; padding: 24px }
.home-hero p { margin: 0; color: #d9d8f5 }
.home-hero .home-kicker { font-size: .75rem; font-weight: 650; letter-spacing: .08em; text-transform: uppercase; color: #fcd34d }
.home .home-hero h2 { margin: 0; font-size: clamp(1.75rem, 4.2cqi, 2.6rem); line-height: 1.1; letter-spacing: -.025em }
.home-cta { margin-top: 8px; padding: 12px 20px; border-radius: 99px; background: #fff; color: #191740; font-weight: 650; --pv-focus-color: #fff }
.home-tiles { display: grid; grid-template-columns: repeat(2, minmax(0, 1fr)); gap: 12px }
.home-tile, .home-card { padding: 16px; border-radius: 16px; background: var(--pv-card-background); box-shadow: var(--pv-shadow-card) }
.home-tile { display: grid; gap: 2px; align-content: start; justify-items: start; transition: box-shadow .15s }
.home-tile:hover { box-shadow: var(--pv-shadow-raised) }
.home-tile .material-icons { box-sizing: content-box; margin-bottom: 10px; padding: 9px; border-radius: 12px; background: var(--pv-selected-background); color: var(--pv-primary-on-card, var(--pv-primary-color)) }
.home-tile small, .home figcaption { color: var(--pv-muted-text-color); font-size: .8125rem }
.home-pair { display: grid; gap: 16px }
.home-card { display: grid; gap: 16px; align-content: center; padding: 24px 16px; text-align: center }
.home-card p { margin: 0 }
.home pv-video, .home figure img { overflow: hidden; border-radius: 16px }
.home-photos { display: grid; grid-template-columns: repeat(3, minmax(0, 1fr)); gap: 12px }
.home figure { margin: 0 }
.home figure img { display: block; width: 100%; margin-bottom: 6px; aspect-ratio: 4 / 3; object-fit: cover }
@container (min-width: 720px) {
  .home-hero { grid-template-columns: 1.1fr 1fr; min-height: 320px; margin-top: 8px }
  .home-hero img { order: 1; height: 100%; aspect-ratio: auto }
  .home-hero > div { padding: 40px }
  .home-tiles { grid-template-columns: repeat(4, minmax(0, 1fr)) }
  .home-pair { grid-template-columns: 1.1fr 1fr }
}`;

const TILES = [
  ['pv-open-agenda-filter', MODULE_IDS.agenda, 'tune', 'Pick your themes', 'Mobility, energy, housing'],
  ['pv-open-module', MODULE_IDS.speakers, 'record_voice_over', 'Who is on stage', 'Mayors, makers, planners'],
  ['pv-open-module', MODULE_IDS.maps, 'map', 'Find your way', 'Halls, stands and coffee'],
  ['pv-open-module', MODULE_IDS.documents, 'description', 'Take it with you', 'Guides, slides and data'],
] as const;

const PHOTOS = ['The harbour at dawn', 'Old town walking tour', 'Rooftop reception'];

/** Returns the welcome page as an organiser would write it, with the app's custom elements. */
export function homePage(event: SandboxEvent): string {
  const { scene } = pictures(event);
  const has = (id: number) => modulesOf(event).some((module) => module.id === id);
  const tiles = TILES.filter(([, id]) => has(id)).map(
    ([tag, id, glyph, title, hint]) => `<${tag} id="${id}" class="home-tile">
      <span class="material-icons" aria-hidden="true">${glyph}</span><b>${title}</b><small>${hint}</small></${tag}>`,
  );
  const photos = PHOTOS.map(
    (caption, index) => `<figure><pv-custom-html-element type="lightbox-image" options="{}">
      <img src="${scene(index + 12)}?d=400x300" alt="${caption}"></pv-custom-html-element>
      <figcaption class="pv-on-background" aria-hidden="true">${caption}</figcaption></figure>`,
  );

  return `<style>${STYLES}</style>
<div class="home" lang="en" dir="ltr">
  <section class="home-hero">
    <img src="${scene(1)}" alt="">
    <div>
      <p class="home-kicker">Three days by the harbour</p>
      <h2>Let’s build cities worth living in</h2>
      <p>Join the people who plan, power and move the places we call home.</p>
      ${has(MODULE_IDS.agenda) ? `<span class="home-cta" pv-open-module="${MODULE_IDS.agenda}">See what’s on today</span>` : ''}
    </div>
  </section>
  <section class="home-tiles">${tiles.join('')}</section>
  <section class="home-pair">
    <pv-video videoid="1"></pv-video>
    <div class="home-card">
      <pv-countdown-timer target="${event.at(1, '19:00')}" title="The farewell party starts in"></pv-countdown-timer>
      <p>Your host is <pv-tag data-tagged-ct="people" data-tagged-id="${CAST.priya.id}">@${CAST.priya.name}</pv-tag>.<br>
      Questions? <a href="mailto:hello@horizon.example">Write to the help desk</a>.</p>
    </div>
  </section>
  <section><h2 class="pv-on-background">Beyond the halls</h2><div class="home-photos">${photos.join('')}</div></section>
</div>`;
}
