import { ErrorHandler, inject, Injector, Service } from '@angular/core';
import { Router } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { ActionModel } from '@core/api/models/api-models';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { injectText } from '@core/app/i18n/text';
import { parseLink } from '@core/content/links/safe-url';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { isAtOrBelow } from '@core/routing/is-at-or-below';
import { NavigationActions } from '@core/routing/navigation.actions';
import { pathSegments } from '@core/routing/path-segments';
import { ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { ACTION_RUNNERS } from './action-runner';
import type { AppAction } from './app-action.model';
import { actionsWithoutLoops, type DirectLink } from './direct-link';

const { ActionEnum } = ActionModel;

const PAGE_SEGMENTS = new Map<string, string>([
  [ActionEnum.OPENSESSION, ROUTE_PATHS.session],
  [ActionEnum.OPENPROFILE, ROUTE_PATHS.person],
  [ActionEnum.OPENCOMPANY, ROUTE_PATHS.company],
  [ActionEnum.OPENMAP, ROUTE_PATHS.map],
  [ActionEnum.OPENSURVEY, ROUTE_PATHS.poll],
  [ActionEnum.OPENINFOBOOTH, ROUTE_PATHS.infoPage],
  [ActionEnum.OPENQANDA, ROUTE_PATHS.qanda],
  [ActionEnum.OPENLIVEPOLL, ROUTE_PATHS.livePoll],
]);

/** Runs the actions that organisers attach to direct links, widgets, info pages and event triggers. */
@Service()
export class ActionHandlerService {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly appName = injectAppName();
  private readonly errorHandler = inject(ErrorHandler);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly runners = inject(ACTION_RUNNERS);
  private readonly settings = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly text = injectText();
  private readonly urlUtility = inject(UrlUtilityService);

  /** Throws if the link doesn't exist, or only leads back to itself. */
  runDirectLink(moduleId: number, links: readonly DirectLink[]): void {
    const link = links.find(({ id }) => parseId(id) === moduleId);
    if (!link) throw new Error(`Module ${moduleId} is not among the direct links.`);
    const actions = actionsWithoutLoops(link, links, (action) => this.moduleOpenedBy(action));
    if (link.actions.length > 0 && actions.length === 0) throw new Error(`Module ${moduleId} leads back to itself.`);
    void this.handleActions(actions);
  }

  /** Starts the actions in order. Waits only until a dialog has opened, not until the user closes it. */
  async handleActions(actions: readonly AppAction[] | null | undefined): Promise<void> {
    for (const action of actions ?? []) await this.handleAction(action);
  }

  async handleAction({ action, value }: Omit<AppAction, 'id'>): Promise<void> {
    switch (action) {
      case ActionEnum.OPENDIALOG:
        return this.showMessage(value);
      case ActionEnum.OPENURL:
        return void this.urlUtility.open(value);
      case ActionEnum.OPENMODULE: {
        this.openModule(value);
        return;
      }
      case ActionEnum.OPENBADGE: {
        this.appCore.dispatch(
          NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.badge], extras: { info: 'by tap' } }),
        );
        return;
      }
      default: {
        this.openRecord(action, value);
        return;
      }
    }
  }

  private moduleOpenedBy({ action, value }: AppAction): number | undefined {
    if (action === ActionEnum.OPENMODULE) return parseId(value);
    if (action !== ActionEnum.OPENURL || !this.urlUtility.isAppUrl(value)) return undefined;
    const [app, page, id, ...rest] = pathSegments(parseLink(value)?.pathname ?? '');
    if (app?.toLowerCase() !== this.appName().toLowerCase()) return undefined;
    // The event's own URL redirects to its home module.
    if (page === undefined) return this.settings()?.homepage?.id;
    return page === ROUTE_PATHS.module && rest.length === 0 ? parseId(id) : undefined;
  }

  private async showMessage(message: string): Promise<void> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const close = this.text('ACTION_DIALOG_CLOSE');
    const alert = await this.injector
      .get(AlertController)
      .create({ message, buttons: [close], cssClass: 'pv-dialog', htmlAttributes: { 'aria-label': message } });
    await alert.present();
  }

  private openModule(moduleId: string): void {
    const tree = this.router.createUrlTree(['/', this.appName(), ROUTE_PATHS.module, moduleId]);
    if (isAtOrBelow(this.router.url, this.router.serializeUrl(tree))) return;
    this.appCore.dispatch(NavigationActions.goToAppModule({ urlSegments: [moduleId], extras: { info: 'by tap' } }));
  }

  private openRecord(kind: string, value: string): void {
    const segment = PAGE_SEGMENTS.get(kind);
    if (segment) {
      this.appCore.dispatch(
        NavigationActions.goToAppPage({ urlSegments: [segment, value], extras: { info: 'by tap' } }),
      );
      return;
    }

    const id = parseId(Number.parseInt(value, 10));
    if (id === undefined) return;
    this.runners
      .find((runner) => runner.kind === kind)
      ?.run(id, this.injector)
      .catch((error: unknown) => this.errorHandler.handleError(error));
  }
}
