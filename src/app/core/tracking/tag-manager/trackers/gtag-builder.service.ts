import { Service } from '@angular/core';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import { TrackerName, type TrackerConfig } from '../tracking-tag.model';
import { GoogleBuilder } from './google-builder';

const Ga4Dimension = { dimension1: 'pelvaro.app', dimension2: 'pelvaro.user', dimension3: 'pelvaro.env' } as const;

/** Google Analytics 4. */
@Service()
export class GtagBuilderService extends GoogleBuilder {
  protected readonly globalName = 'gtag';
  protected readonly source = { id: 'gtag', src: 'https://www.googletagmanager.com/gtag/js' };

  override remove(): void {
    super.remove();
    if (!this.window.gtag) this.window.dataLayer = [];
  }

  protected setupTag(): void {
    const dataLayer = (this.window.dataLayer ??= []);
    this.window.gtag = (...command) => void dataLayer.push(asArguments(command));
    this.gtag('js', new Date());
  }

  protected create({ name, token }: TrackerConfig, nativeId: string): void {
    this.gtag('set', { page_location: this.safeLocation, page_title: this.safeTitle });
    if (nativeId) {
      const named = name === TrackerName.Default ? {} : { name };
      this.configure(token, { client_storage: 'none', client_id: nativeId, ...named });
    } else {
      this.configure(token);
    }
    this.gtag('set', 'checkProtocolTask', null);
  }

  protected handleEvent(record: AnalyticsEventRecord, { token }: TrackerConfig): void {
    this.configure(token, { custom_map: Ga4Dimension });
    this.gtag('event', record.event, {
      event_category: record.category,
      event_label: record.label,
      [Ga4Dimension.dimension1]: record.app,
      [Ga4Dimension.dimension2]: record.username,
      [Ga4Dimension.dimension3]: record.environmentName,
      send_to: token,
    });
  }

  protected handlePageView(path: string, { token }: TrackerConfig): void {
    this.gtag('set', { page_location: this.window.location.origin + path, page_title: this.safeTitle });
    this.gtag('set', 'page_path', path);
    this.gtag('event', 'page_view', { send_to: token });
  }

  /** Prevents the page view that each `config` command would send, because the app reports its pages itself. */
  private configure(token: string, options: object = {}): void {
    this.gtag('config', token, { send_page_view: false, ...options });
  }

  private gtag(...command: unknown[]): void {
    this.window.gtag?.(...command);
  }
}

/**
 * Converts an array to an object like `arguments`, because the library doesn't accept a command as an array. Scripts
 * recognise `arguments` by its string tag or by `callee`, so this object has both.
 */
function asArguments(command: unknown[]): ArrayLike<unknown> {
  return Object.assign({ length: command.length, callee: undefined, [Symbol.toStringTag]: 'Arguments' }, command);
}
