import type { ImageDetail } from '@core/content/images/image.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import type { SessionTab } from '@features/session-layout/ui/session-tab.model';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { AbstractsLayout, AbstractsModuleSettings, AbstractSubmission, AbstractTag } from './abstract.model';
import { AbstractsActions } from './abstracts.actions';

interface AbstractsDetailState {
  status: LoadStatus;
  submission: AbstractSubmission | null;
  /** The displayed document's URL, including the download token. */
  documentUrl: string | null;
  currentTab: SessionTab | null;
  imageDetails: ImageDetail | null;
}

interface AbstractsListState {
  /**
   * The layout that the user has selected, or else the default layout of the poster module that was opened first. It
   * applies to all poster modules.
   */
  layout: AbstractsLayout | null;
  filters: AbstractTag[];
  appliedFilters: AbstractTag[];
}

interface AbstractsState {
  /** The module that the settings and the tags belong to. */
  moduleId: number | null;
  module: AbstractsModuleSettings | null;
  list: AbstractsListState;
  detail: AbstractsDetailState;
}

const initialState: AbstractsState = {
  moduleId: null,
  module: null,
  list: { layout: null, filters: [], appliedFilters: [] },
  detail: { status: 'loading', submission: null, documentUrl: null, currentTab: null, imageDetails: null },
};

function withList(state: AbstractsState, change: Partial<AbstractsListState>): AbstractsState {
  return { ...state, list: { ...state.list, ...change } };
}

function withDetail(state: AbstractsState, change: Partial<AbstractsDetailState>): AbstractsState {
  return { ...state, detail: { ...state.detail, ...change } };
}

function withSubmission(state: AbstractsState, change: Partial<AbstractSubmission>): AbstractsState {
  const { submission } = state.detail;
  return submission ? withDetail(state, { submission: { ...submission, ...change } }) : state;
}

function withLike(state: AbstractsState, submissionId: number, has_liked: boolean): AbstractsState {
  const { submission } = state.detail;
  if (submission?.id !== submissionId || !!submission.has_liked === has_liked) return state;
  return withSubmission(state, { has_liked, like_count: Math.max(0, submission.like_count + (has_liked ? 1 : -1)) });
}

export const abstractsFeature = createFeature({
  name: 'abstracts',
  reducer: createReducer(
    initialState,
    on(AbstractsActions.getModule, (state, { moduleId }) =>
      moduleId === state.moduleId
        ? state
        : withList({ ...state, moduleId, module: null }, { filters: [], appliedFilters: [] }),
    ),
    on(AbstractsActions.getModuleSuccess, (state, { module }) =>
      withList({ ...state, module }, { layout: state.list.layout ?? module.display_setting }),
    ),
    on(AbstractsActions.getFiltersSuccess, (state, { filters }) => withList(state, { filters })),
    on(AbstractsActions.applyFilters, (state, { filters }) => withList(state, { appliedFilters: filters })),
    on(AbstractsActions.changeLayout, (state, { layout }) => withList(state, { layout })),

    on(AbstractsActions.getDetail, AbstractsActions.leavePage, (state) => withDetail(state, initialState.detail)),
    on(AbstractsActions.getDetailSuccess, (state, { submission }) =>
      withDetail(state, { submission, status: 'loaded' }),
    ),
    on(AbstractsActions.getDetailFailure, (state) => withDetail(state, { status: 'failed' })),
    on(AbstractsActions.getDocumentLinkSuccess, (state, { link }) => withDetail(state, { documentUrl: link })),
    on(AbstractsActions.imageDetailSuccess, (state, { imageDetails }) => withDetail(state, { imageDetails })),
    on(AbstractsActions.changeTab, (state, { newTab }) => withDetail(state, { currentTab: newTab })),
    on(AbstractsActions.hasLikedAbstract, (state, { hasLiked }) => withSubmission(state, { has_liked: hasLiked })),
    on(AbstractsActions.likeAbstractSuccess, (state, { submissionId }) => withLike(state, submissionId, true)),
    on(AbstractsActions.unlikeAbstractSuccess, (state, { submissionId }) => withLike(state, submissionId, false)),
  ),
});
