import { Service } from '@angular/core';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import { TrackerName, type TrackerConfig } from '../tracking-tag.model';
import { GoogleBuilder } from './google-builder';
import { createCommandQueue } from './tracker-builder';

const UaDimension = { App: 'dimension1', User: 'dimension2', Environment: 'dimension3' } as const;

/** Universal Analytics. */
@Service()
export class GaBuilderService extends GoogleBuilder {
  protected readonly globalName = 'ga';
  protected readonly source = { id: 'ga-tag', src: 'https://www.google-analytics.com/analytics.js' };

  protected setupTag(): void {
    this.window.GoogleAnalyticsObject ??= 'ga';
    this.window.ga ??= createCommandQueue();
    this.window.ga.l = Date.now();
  }

  protected create(tracker: TrackerConfig, nativeId: string): void {
    const { name, token } = tracker;
    const isDefault = name === TrackerName.Default;
    if (nativeId) {
      this.window.ga?.('create', token, 'auto', {
        storage: 'none',
        clientId: nativeId,
        ...(!isDefault && { name }),
      });
    } else {
      const cookieDomain = this.window.location.hostname === 'localhost' ? 'none' : 'auto';
      this.window.ga?.('create', token, cookieDomain, ...(isDefault ? [] : [name]));
    }
    this.sendCommand(tracker, 'set', 'checkProtocolTask', null);
    this.sendCommand(tracker, 'set', { anonymizeIp: true, location: this.safeLocation, title: this.safeTitle });
  }

  /** Removes the tracker. Otherwise, the library would ignore the next event's tracker, which has the same name. */
  protected override retire(tracker: TrackerConfig): void {
    this.sendCommand(tracker, 'remove');
  }

  protected handleEvent(record: AnalyticsEventRecord, tracker: TrackerConfig): void {
    this.sendCommand(tracker, 'set', UaDimension.Environment, record.environmentName);
    this.sendCommand(tracker, 'set', UaDimension.User, record.username);
    this.sendCommand(tracker, 'set', UaDimension.App, record.app);
    this.sendCommand(tracker, 'send', 'event', record.category, record.event, record.label);
  }

  protected handlePageView(path: string, tracker: TrackerConfig): void {
    this.sendCommand(tracker, 'set', { page: path, title: this.safeTitle });
    this.sendCommand(tracker, 'send', 'pageview', path);
  }

  private sendCommand({ name }: TrackerConfig, command: string, ...values: unknown[]): void {
    this.window.ga?.(name === TrackerName.Client ? `${name}.${command}` : command, ...values);
  }
}
