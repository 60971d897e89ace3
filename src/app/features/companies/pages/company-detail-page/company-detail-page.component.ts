import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { cssUrl } from '@core/content/links/css-url';
import { exchangeBusinessCard, openChat } from '@core/people/contact.actions';
import { CustomFieldContentComponent } from '@features/people/ui/custom-field-content.component';
import { IonContent } from '@ionic/angular/ion-content';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { SocialMediaComponent } from '@shared/social-media/social-media.component';
import { CompaniesFacadeService } from '../../data/companies-facade.service';
import { CompanyDetailPageActions } from '../../data/companies.actions';
import { CompanyActionButtonEnum } from '../../data/company-action-buttons';
import { companyPalette } from '../../data/company-palette';
import { CompanyDetailActionButtonsComponent } from '../../ui/company-detail-action-buttons.component';
import { CompanyDetailAddressComponent } from '../../ui/company-detail-address.component';
import { CompanyDetailDocumentsComponent } from '../../ui/company-detail-documents.component';
import { CompanyDetailHeaderComponent } from '../../ui/company-detail-header/company-detail-header.component';
import { CompanyDetailRepresentativesComponent } from '../../ui/company-detail-representatives/company-detail-representatives.component';
import { CompanyDetailSectionComponent } from '../../ui/company-detail-section.component';

@Component({
  selector: 'pv-company-detail-page',
  imports: [
    CompanyDetailActionButtonsComponent,
    CompanyDetailAddressComponent,
    CompanyDetailDocumentsComponent,
    CompanyDetailHeaderComponent,
    CompanyDetailRepresentativesComponent,
    CompanyDetailSectionComponent,
    CompileHtmlDirective,
    CustomFieldContentComponent,
    IonContent,
    LoadStateComponent,
    SocialMediaComponent,
  ],
  templateUrl: './company-detail-page.component.html',
  styleUrl: './company-detail-page.component.scss',
  host: { '[style]': 'palette()' },
})
export class CompanyDetailPageComponent {
  private readonly pendingActions = inject(PendingActions);
  protected readonly companies = inject(CompaniesFacadeService);
  protected readonly actions = CompanyDetailPageActions;
  protected readonly companyId = onDetailPage('company', {
    enter: (companyId) => this.companies.dispatch(this.actions.enterPage({ companyId })),
    leave: () => this.companies.dispatch(this.actions.leavePage()),
  });

  protected readonly status = toSignal(this.companies.getDetailStatus(), { requireSync: true });
  protected readonly detail = toSignal(this.companies.getDetail());
  protected readonly actionButtons = toSignal(this.companies.getDetailActionButtons(), { requireSync: true });
  protected readonly busyButtons = computed(() => {
    const personId = this.detail()?.company.main_representative ?? NaN;
    const { mainRepresentativeChat, leaveBusinessCard } = CompanyActionButtonEnum;
    return [
      ...(this.pendingActions.has(openChat, { personId }) ? [mainRepresentativeChat] : []),
      ...(this.pendingActions.has(exchangeBusinessCard, { personId }) ? [leaveBusinessCard] : []),
    ];
  });
  protected readonly app = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly loggedInUser = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly palette = computed(() => companyPalette(this.detail()?.company, this.app()?.theme));
  protected readonly headerImage = computed(() => cssUrl(this.detail()?.company.background_header));

  protected readonly documentTranslationHeadings = new Map([
    ['Documents', 'COMPANIES_COMPANY_DOCUMENTS'],
    ['Resources', 'COMPANIES_COMPANY_RESOURCES'],
    ['Downloads', 'COMPANIES_COMPANY_DOWNLOADS'],
  ]);

  protected act(type: CompanyActionButtonEnum): void {
    const { mainRepresentativeChat, scheduleMeeting, leaveBusinessCard } = CompanyActionButtonEnum;
    if (type === mainRepresentativeChat) this.companies.dispatch(this.actions.mainRepresentativeChat());
    if (type === scheduleMeeting) this.companies.dispatch(this.actions.scheduleMeetingWithCompany());
    if (type === leaveBusinessCard) this.companies.dispatch(this.actions.openExchangeBusinessCardModal());
  }
}
