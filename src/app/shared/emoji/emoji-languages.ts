import ar from 'emoji-picker-element/i18n/ar';
import de from 'emoji-picker-element/i18n/de';
import es from 'emoji-picker-element/i18n/es';
import fr from 'emoji-picker-element/i18n/fr';
import hi from 'emoji-picker-element/i18n/hi';
import hu from 'emoji-picker-element/i18n/hu';
import id from 'emoji-picker-element/i18n/id';
import it from 'emoji-picker-element/i18n/it';
import ja from 'emoji-picker-element/i18n/ja';
import ms from 'emoji-picker-element/i18n/ms_MY';
import nl from 'emoji-picker-element/i18n/nl';
import pl from 'emoji-picker-element/i18n/pl';
import pt from 'emoji-picker-element/i18n/pt_PT';
import ru from 'emoji-picker-element/i18n/ru_RU';
import tr from 'emoji-picker-element/i18n/tr';
import zh from 'emoji-picker-element/i18n/zh_CN';
import type { I18n } from 'emoji-picker-element/shared';

interface EmojiLanguage {
  /** The picker's own labels. */
  texts?: I18n;
  /** The folder with the emoji's names, which the search needs. `angular.json` copies it into the build. */
  names?: string;
}

/** The picker's translations by the app's language code. Labels and names without a translation are in English. */
export const EMOJI_LANGUAGES: Partial<Record<string, EmojiLanguage>> = {
  ar: { texts: ar },
  de: { texts: de, names: 'de' },
  es: { texts: es, names: 'es' },
  es_419: { texts: es, names: 'es-mx' },
  fi: { names: 'fi' },
  fr: { texts: fr, names: 'fr' },
  hi: { texts: hi, names: 'hi' },
  hu: { texts: hu, names: 'hu' },
  id: { texts: id },
  it: { texts: it, names: 'it' },
  ja: { texts: ja, names: 'ja' },
  ko: { names: 'ko' },
  ms: { texts: ms, names: 'ms' },
  nb: { names: 'nb' },
  nl: { texts: nl, names: 'nl' },
  pl: { texts: pl, names: 'pl' },
  pt: { texts: pt, names: 'pt' },
  ru: { texts: ru, names: 'ru' },
  sv: { names: 'sv' },
  th: { names: 'th' },
  tr: { texts: tr },
  'zh-hans': { texts: zh, names: 'zh' },
  'zh-hant': { names: 'zh-hant' },
};
