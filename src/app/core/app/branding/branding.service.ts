import { DOCUMENT, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map, ReplaySubject, type Observable } from 'rxjs';
import type { AppSettings, AppTheme } from '../app-settings.model';
import { determineShade, type ColorShade } from './palette';
import { sidebarTextColor, themeProperties } from './theme-properties';

const SCRIPT_ELEMENT = /<script\b[\s\S]*?<\/script>/gi;

/** Applies an event's colours, style sheet and icon to the document. `TitleService` sets the tab's title. */
@Service()
export class BrandingService {
  private readonly document = inject(DOCUMENT);
  private readonly theme$ = new ReplaySubject<AppTheme | null>(1);
  private readonly customCss = Object.assign(this.document.createElement('style'), { className: 'pv-custom-css' });
  private readonly touchIcons = ['apple-touch-icon', 'apple-touch-icon-precomposed'].map((rel) =>
    Object.assign(this.document.createElement('link'), { rel }),
  );
  private readonly pageIcon = this.document.querySelector<HTMLLinkElement>('link[rel=icon]');
  private readonly builtInIcon = this.pageIcon?.href ?? '';
  private readonly barColorMeta = this.document.querySelector<HTMLMetaElement>('meta[name=theme-color]');
  private readonly builtInBarColor = this.barColorMeta?.content ?? '';
  /**
   * The CSS properties that the theme has set on the root element. `reset` removes only these properties, because
   * Android's shell sets others on the same element.
   */
  private themePropertyNames: string[] = [];

  /** The open event's colours. */
  readonly theme = toSignal(this.theme$);
  readonly contentOnPrimaryShade$ = this.shadeOf((theme) => theme.text_on_primary_color);
  readonly contentOnAccentShade$ = this.shadeOf((theme) => theme.text_on_accent_color);
  readonly contentOnSidebarShade$ = this.shadeOf(sidebarTextColor);

  initialise({ theme }: AppSettings): void {
    if (theme) {
      this.setColors(theme);
      this.setCss(theme.app_css ?? '');
      this.setIcon(theme.icon_image || this.builtInIcon);
    } else this.reset();
    this.theme$.next(theme);
  }

  /** Restores the built-in theme, for pages outside events. */
  reset(): void {
    for (const name of this.themePropertyNames) this.document.documentElement.style.removeProperty(name);
    this.barColorMeta?.setAttribute('content', this.builtInBarColor);
    this.setCss('');
    this.setIcon(this.builtInIcon);
  }

  private setColors(theme: AppTheme): void {
    const properties = themeProperties(theme);
    this.themePropertyNames = Object.keys(properties);
    for (const [name, value] of Object.entries(properties)) {
      this.document.documentElement.style.setProperty(name, value ?? null);
    }
    this.barColorMeta?.setAttribute('content', theme.primary_color);
  }

  private setCss(css: string): void {
    // Removes script elements. They can't run in a style sheet, but would invalidate the next rule.
    const rules = css.replace(SCRIPT_ELEMENT, '');
    if (this.customCss.textContent !== rules) this.customCss.textContent = rules;
    // Appended after the body, to override the styles that components add to the head when they are first rendered.
    if (!this.customCss.isConnected) this.document.documentElement.append(this.customCss);
  }

  private setIcon(url: string): void {
    for (const link of this.pageIcon ? [this.pageIcon, ...this.touchIcons] : this.touchIcons) {
      if (link.getAttribute('href') !== url) link.href = url;
      if (!link.isConnected) this.document.head.append(link);
    }
  }

  private shadeOf(colorOf: (theme: AppTheme) => string): Observable<ColorShade> {
    return this.theme$.pipe(
      map((theme) => (theme ? determineShade(colorOf(theme)) : 'light')),
      distinctUntilChanged(),
    );
  }
}
