import { inject, Service, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { distinctUntilChanged, map, of, race, ReplaySubject, BehaviorSubject, timer, type Observable } from 'rxjs';
import type { AppLanguage, AppSettings } from '../app-settings.model';
import { chooseLanguage, toLanguageTag } from './choose-language';
import { I18nTokenService } from './i18n-token.service';

const TEXTS_TIMEOUT_MS = 2000;

@Service()
export class I18nService {
  readonly defaultLocale = 'en';
  readonly rtlLanguages = ['ar'];

  private readonly root = document.documentElement;
  private readonly languageStorage = inject(I18nTokenService);
  private readonly translate = inject(TranslateService);
  private readonly language = new ReplaySubject<string>(1);
  private readonly isRtl = new BehaviorSubject(false);
  private readonly offeredLanguages = signal<AppLanguage[]>([]);

  readonly language$ = this.language.pipe(distinctUntilChanged());
  readonly isRtl$ = this.isRtl.pipe(distinctUntilChanged());

  /** The open event's languages. Reads a signal, so templates and computed signals update when the languages change. */
  get languages(): AppLanguage[] {
    return this.offeredLanguages();
  }

  /**
   * Applies the event's language. Emits when its strings have loaded, or after a timeout. Wait for this before you show
   * a page, which would otherwise first appear in English.
   */
  initialiseAppLanguages(settings: AppSettings): Observable<void> {
    const language = this.getLanguageForApp(settings);
    this.offeredLanguages.set(settings.languages);
    if (language) this.languageStorage.set(settings.url_name, language);
    const loaded = this.useLanguage(language ?? this.defaultLocale);
    const isBuiltIn = !language || language === this.defaultLocale;
    return isBuiltIn ? of(undefined) : race(loaded, timer(TEXTS_TIMEOUT_MS)).pipe(map(() => undefined));
  }

  getLanguageForApp({ languages, url_name }: AppSettings): string | undefined {
    const offeredCodes = languages.map(({ language_code }) => language_code);
    return chooseLanguage(offeredCodes, this.languageStorage.get(url_name), navigator.languages);
  }

  setLanguage(appName: string, language: string): void {
    this.languageStorage.set(appName, language);
    this.useLanguage(language);
  }

  /** Changes the app's language and writing direction, but doesn't store the language as the user's choice. */
  useLanguage(language: string): Observable<unknown> {
    const code = language || this.defaultLocale;
    const isRtl = this.rtlLanguages.includes(code);
    const loaded = this.translate.use(code);
    this.language.next(code);
    this.isRtl.next(isRtl);
    this.root.dir = isRtl ? 'rtl' : 'ltr';
    this.root.lang = toLanguageTag(code);
    return loaded;
  }
}
