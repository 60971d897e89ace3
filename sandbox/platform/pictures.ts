import type { SandboxEvent } from './event';

/** Returns URLs of generated pictures. All parameters are in the path, since the app replaces the query. */
export function pictures({ platform }: SandboxEvent) {
  const address = (kind: string, subject: string | number, colour = '#000') =>
    `${platform.apiOrigin}/pictures/${kind}/${encodeURIComponent(subject)}/${colour.slice(1)}/picture.svg`;
  return {
    portrait: (seed: number) => address('portrait', seed),
    /** A 16:9 city scene, for covers, posters and photos. */
    scene: (seed: number | string) => address('scene', seed),
    /** A square mark; `colour` is six hex digits after a "#". */
    logo: (name: string, colour: string) => address('logo', name, colour),
    eventIcon: (colour: string) => address('event-icon', 'icon', colour),
    eventBanner: (title: string, colour: string) => address('event-banner', title, colour),
  };
}
