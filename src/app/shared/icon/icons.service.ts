import { HttpClient } from '@angular/common/http';
import { inject, InjectionToken, Service } from '@angular/core';
import { EMPTY, shareReplay, type Observable } from 'rxjs';

const BRANDS = ['facebook', 'instagram', 'linkedin', 'snapchat', 'youtube', 'googleplus'];
const OTHERS = ['document', 'excel', 'image', 'pdf', 'powerpoint', 'website', 'crown', 'voting-chip'];

const iconUrl = (file: string) => `/assets/icons/${file}.svg`;

/** The URLs of the icons that the icon font lacks. The key is the icon's name. */
export const ICONS = new InjectionToken<ReadonlyMap<string, string>>('icons', {
  factory: () => new Map([...BRANDS, ...OTHERS].map((name) => [name, iconUrl(name)])).set('twitter', iconUrl('x')),
});

@Service()
export class IconsService {
  private readonly http = inject(HttpClient);
  private readonly urls = inject(ICONS);
  private readonly icons = new Map<string, Observable<string>>();

  /**
   * Returns the icon's SVG source. Fetches it only once. Unsubscribing doesn't cancel the request. After a failed
   * request, the next subscription sends a new one.
   */
  getIcon(name: string): Observable<string> {
    const url = this.urls.get(name);
    if (!url) return EMPTY;
    const icon$ = this.icons.get(name) ?? this.http.get(url, { responseType: 'text' }).pipe(shareReplay(1));
    this.icons.set(name, icon$);
    return icon$;
  }
}
