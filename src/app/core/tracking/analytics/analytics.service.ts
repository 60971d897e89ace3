import { inject, Service } from '@angular/core';
import { NavigationEnd, NavigationStart, Router, type Params } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { withoutSecrets } from '@core/authentication/without-secrets';
import { isRecordedInHistory } from '@core/routing/is-recorded-in-history';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { pathSegments } from '@core/routing/path-segments';
import { isQueryRewrite } from '@core/routing/rewrite-query';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { environment } from '@environments/environment';
import { Store } from '@ngrx/store';
import { filter, map, startWith, type Subscription } from 'rxjs';
import { AnalyticsDataStream } from './analytics-data-stream.service';
import { AnalyticsOptionsService } from './analytics-options.service';
import type { AnalyticsItem, AnalyticsOptions } from './analytics.model';
import { AnalyticsEvent, type AnalyticsEventName } from './analytics.wire';

/**
 * Whether to report a URL. Excludes redirects, such as the list of live polls, which opens the module's poll if there
 * is one.
 */
const isReportedPage = (url: string) =>
  isRecordedInHistory(url) && pathSegments(url)[3] !== MODULE_ROUTE_PATHS.livepolling;

/** Records what the user views and taps. The records leave the device only if the tag manager has started trackers. */
@Service()
export class AnalyticsService {
  private readonly options = inject(AnalyticsOptionsService);
  private readonly router = inject(Router);
  private readonly stream = inject(AnalyticsDataStream);
  private readonly appName = injectAppName();
  private readonly user = inject(Store).selectSignal(AuthenticationSelectors.selectUser);
  /** The event, the module and the items that led to the visible page. Each record's category contains them. */
  private itemsOnPath: AnalyticsItem[] = [];
  private pageViewSubscription?: Subscription;

  /**
   * Starts reporting page views. The first reported page is the visible page or, if another page is about to open, that
   * page. Later calls do nothing.
   */
  initialise(): void {
    const isLeavingPage = this.isLeavingPage();
    this.pageViewSubscription ??= this.router.events
      .pipe(
        filter((event) => event instanceof NavigationStart || event instanceof NavigationEnd),
        filter(() => this.isLeavingPage()),
        map((event) => event instanceof NavigationEnd),
        startWith(!isLeavingPage),
        map((isVisible) => (isVisible && isReportedPage(this.router.url) ? this.router.url : undefined)),
      )
      .subscribe((url) => this.stream.sendPageView(url ? { page_path: withoutSecrets(url) } : undefined));
  }

  setItemsFromNavigation(params: Params): void {
    const { appName, moduleId } = params as Partial<Record<string, string>>;
    this.itemsOnPath = [{ key: 'app', value: appName }, ...(moduleId ? [{ key: 'module', value: moduleId }] : [])];
  }

  viewPage(key: string, value: string | number): void {
    this.emit(this.options.viewPage(key, value));
  }

  clickItem(key: string, value: string | number): void {
    this.emit(this.options.clickItem(key, value));
  }

  emit({ event, item, label }: AnalyticsOptions): void {
    const replacesLast = this.itemsOnPath.at(-1)?.key === item.key;
    const items = [...(replacesLast ? this.itemsOnPath.slice(0, -1) : this.itemsOnPath), item];
    if (replacesLast || event === AnalyticsEvent.View) this.itemsOnPath = items;
    this.send(this.user()?.username, this.appName(), event, label, items);
  }

  emitUserAuthEvent(username: string, app: string, event: AnalyticsEventName): void {
    this.send(username, app, event, username, []);
  }

  /** Whether another page is about to open. Query rewrites and "same page" navigations don't count. */
  private isLeavingPage(): boolean {
    const navigation = this.router.currentNavigation();
    return !!navigation && !isQueryRewrite(navigation) && navigationInfoOf(navigation) !== 'same page';
  }

  private send(
    username: string | undefined,
    app: string,
    event: AnalyticsEventName,
    label: string | undefined,
    items: AnalyticsItem[],
  ): void {
    const category = [{ key: 'user', value: username }, { key: 'app', value: app }, ...items]
      .flatMap(({ key, value }) => (value ? [`${key}(${value})`] : []))
      .join('.');
    this.stream.sendEvent({ category, event, label, app, username, environmentName: environment.name });
  }
}
