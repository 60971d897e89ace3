import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { SurveyCompletePageEffects } from './data/survey-complete-page.effects';
import { SurveyListsEffects } from './data/survey-lists.effects';
import { SURVEY_ROUTE_PATHS, SurveyPageEffects } from './data/survey-page.effects';
import { SurveysApiActions } from './data/surveys.actions';
import { surveysFeature } from './data/surveys.reducer';
import { PersonalSurveysListPageComponent } from './pages/personal-surveys-list-page.component';
import { SurveyCompletePageComponent } from './pages/survey-complete-page.component';
import { SurveyPageComponent } from './pages/survey-page.component';
import { SurveysListPageComponent } from './pages/surveys-list-page.component';

const providers = [
  provideState(surveysFeature),
  provideEffects(SurveyListsEffects, SurveyPageEffects, SurveyCompletePageEffects),
  provideTitleSelector('pollDetail', surveysFeature.selectSurveyTitle),
  provideNotFoundOn(SurveysApiActions.getSurveyPageDataFailure, SurveysApiActions.getSurveyCompletePageDataFailure),
];

export const SURVEY_ROUTES: Routes = [
  {
    path: ':pollGroupId',
    providers,
    children: [
      { path: SURVEY_ROUTE_PATHS.complete, component: SurveyCompletePageComponent },
      { path: '', component: SurveyPageComponent },
    ],
  },
];

export const SURVEY_MODULE_ROUTES: Routes = [{ path: '', component: SurveysListPageComponent, providers }];

export const USER_SURVEYS_ROUTES: Routes = [{ path: '', component: PersonalSurveysListPageComponent, providers }];
