import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { parseId } from '@core/api/http/api-path';
import type { Document } from '@core/api/models/document.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ImageOrientation } from '@core/content/images/image.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { LARGE_SCREEN, type SessionLayout } from '@features/session-layout/ui/session-layout';
import { SessionLayoutComponent } from '@features/session-layout/ui/session-layout.component';
import { SessionNotAuthenticatedComponent } from '@features/session-layout/ui/session-not-authenticated.component';
import type { SessionTab } from '@features/session-layout/ui/session-tab.model';
import { SessionTitleComponent } from '@features/session-layout/ui/session-title.component';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { PageComponent } from '@shared/page/page.component';
import { combineLatest } from 'rxjs';
import { DocumentsService } from '../../../documents/data/documents.service';
import { FabButtonComponent } from '../../../ui/fab-button/fab-button.component';
import { AbstractsFacadeService } from '../../data/abstracts-facade.service';
import { AbstractsActions } from '../../data/abstracts.actions';
import { AbstractDetailContentComponent } from '../../ui/abstract-detail-content.component';
import { AbstractDetailTabsComponent } from '../../ui/abstract-detail-tabs.component';
import { AbstractTagListComponent } from '../../ui/abstract-tag-list.component';
import { AbstractsImageViewerComponent } from '../../ui/image-viewer/abstracts-image-viewer.component';
import { AbstractsPdfViewerComponent } from '../../ui/pdf-viewer/abstracts-pdf-viewer.component';

// A phone in landscape. The height alone would also match a small phone in portrait, or a phone with an open keyboard.
const PHONE_LANDSCAPE = `(max-height: ${BREAKPOINTS.Small}px) and (min-aspect-ratio: 4/3)`;

@Component({
  selector: 'pv-abstracts-detail',
  imports: [
    AbstractDetailContentComponent,
    AbstractDetailTabsComponent,
    AbstractsImageViewerComponent,
    AbstractsPdfViewerComponent,
    AbstractTagListComponent,
    ContentPageComponent,
    FabButtonComponent,
    LoadingSpinnerComponent,
    PageComponent,
    SessionLayoutComponent,
    SessionNotAuthenticatedComponent,
    SessionTitleComponent,
    TranslatePipe,
  ],
  templateUrl: './abstracts-detail-page.component.html',
  styleUrl: './abstracts-detail-page.component.scss',
})
export class AbstractsDetailPageComponent {
  private readonly abstracts = inject(AbstractsFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly documents = inject(DocumentsService);
  private readonly loginPrompt = inject(LoginPromptService);
  protected readonly submissionIds = onPage(
    (params) => ({
      moduleId: parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN,
      submissionId: parseId(params.get('posterId')) ?? NaN,
    }),
    {
      enter: (submissionIds) => {
        this.abstracts.dispatch(AbstractsActions.getModule({ moduleId: submissionIds.moduleId }));
        this.abstracts.dispatch(AbstractsActions.getDetail(submissionIds));
      },
      leave: () => this.abstracts.dispatch(AbstractsActions.leavePage()),
    },
  );

  protected readonly module = toSignal(this.abstracts.getModule(), { requireSync: true });
  protected readonly detail = toSignal(this.abstracts.getDetail(), { requireSync: true });
  protected readonly isLoggedIn = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), {
    requireSync: true,
  });
  protected readonly isPortrait = computed(() => this.detail().imageDetails?.orientation === ImageOrientation.Portrait);
  protected readonly layout = toSignal(
    combineLatest(
      [this.breakpoints.matches(LARGE_SCREEN), this.breakpoints.matches(PHONE_LANDSCAPE)],
      (isLarge, isLandscape): SessionLayout => (isLarge ? 'large' : isLandscape ? 'landscape' : 'portrait'),
    ),
    { requireSync: true },
  );

  protected toggleLiked(): void {
    if (!this.isLoggedIn()) {
      this.onLogin();
      return;
    }
    const hasLiked = this.detail().submission?.has_liked;
    this.abstracts.dispatch(
      (hasLiked ? AbstractsActions.unlikeAbstract : AbstractsActions.likeAbstract)(this.submissionIds()),
    );
  }

  protected onChangeTab(newTab: SessionTab): void {
    this.abstracts.dispatch(AbstractsActions.changeTab({ newTab }));
  }

  protected onLogin(): void {
    this.loginPrompt.navigateToLoginWithRedirect();
  }

  protected onPersonClick(personId: number): void {
    this.abstracts.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] }));
  }

  protected onDocumentClick({ id, link }: Document): void {
    void this.documents.openDocument(id, link);
  }
}
