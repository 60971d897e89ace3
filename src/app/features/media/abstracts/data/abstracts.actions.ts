import type { ImageDetail } from '@core/content/images/image.service';
import type { SessionTab } from '@features/session-layout/ui/session-tab.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { AbstractsLayout, AbstractsModuleSettings, AbstractSubmission, AbstractTag } from './abstract.model';

export interface SubmissionIds {
  moduleId: number;
  submissionId: number;
}

export const AbstractsActions = createActionGroup({
  source: 'Abstracts',
  events: {
    'Get Module': props<{ moduleId: number }>(),
    'Get Module Success': props<{ module: AbstractsModuleSettings }>(),
    'Http Error': props<{ error: unknown }>(),

    'Get Filters': props<{ moduleId: number }>(),
    'Get Filters Success': props<{ filters: AbstractTag[] }>(),
    'Apply Filters': props<{ filters: AbstractTag[] }>(),
    'Change Layout': props<{ layout: AbstractsLayout }>(),

    'Get Detail': props<SubmissionIds>(),
    'Get Detail Success': props<{ submission: AbstractSubmission }>(),
    'Get Detail Failure': props<{ error: unknown }>(),
    'Get Document Link Success': props<{ link: string }>(),
    'Image Detail Success': props<{ imageDetails: ImageDetail }>(),
    'Has Liked Abstract': props<{ hasLiked: boolean }>(),
    'Change Tab': props<{ newTab: SessionTab | null }>(),
    'Leave Page': emptyProps(),

    'Like Abstract': props<SubmissionIds>(),
    'Like Abstract Success': props<{ submissionId: number }>(),
    'Unlike Abstract': props<SubmissionIds>(),
    'Unlike Abstract Success': props<{ submissionId: number }>(),
  },
});
