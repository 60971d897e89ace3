import type { SandboxEvent } from './event';

/**
 * Returns functions for the URLs of generated pictures. All parameters are in the path, because the app replaces a
 * picture's query string.
 */
export function pictures({ platform }: SandboxEvent) {
  const urlOf = (kind: string, subject: string | number, colour = '#000') =>
    `${platform.apiOrigin}/pictures/${kind}/${encodeURIComponent(subject)}/${colour.slice(1)}/picture.svg`;
  return {
    portrait: (seed: number) => urlOf('portrait', seed),
    /** A 16:9 city scene, for covers, posters and photos. */
    scene: (seed: number | string) => urlOf('scene', seed),
    /** A square logo. `colour` must be "#" with six hex digits. */
    logo: (name: string, colour: string) => urlOf('logo', name, colour),
    eventIcon: (colour: string) => urlOf('event-icon', 'icon', colour),
    eventBanner: (title: string, colour: string) => urlOf('event-banner', title, colour),
  };
}
