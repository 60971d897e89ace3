import { listSearched, loadFailed, refreshStarted } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import {
  changeRows,
  createPageWindow,
  withLoadedPage,
  withReloadedPages,
  withAddedRow,
  withFailedPage,
  withRequestedPage,
  type PageWindow,
} from '@core/data/paging/page-window';
import { createFeature, createReducer, on } from '@ngrx/store';
import { QandaApiActions, QandaListPageActions, QandaPageActions } from './qanda.actions';
import type { QandaModuleSettings, QandaQuestion, QandaQuestionPage, QandaSession, QandaVote } from './qanda.model';
import { isSortedByVotes, listedQuestions, applyQuestionMessage } from './question-rules';

const MAX_PAGES = 2;

type QuestionWindow = PageWindow<QandaQuestion>;

interface QandaListPageState {
  status: LoadStatus;
  searchTerm: string;
  qandaModule?: QandaModuleSettings;
}

interface QandaState {
  /** Contains all Q&As if the list page was loaded last, or only one if that Q&A's own page was loaded last. */
  qandas: QandaSession[];
  qandaVotes: QandaVote[];
  qandaListPageState: QandaListPageState;
  /** The id of the Q&A whose page has loaded and is still open. */
  openQandaId: number | null;
  /**
   * Whether the current page lists the questions with the most votes first. If the organiser changes this setting, the
   * order changes when the page is next opened.
   */
  isSortedByVotes: boolean;
  questionWindow: QuestionWindow;
}

const noQuestions = { openQandaId: null, isSortedByVotes: false, questionWindow: createPageWindow<QandaQuestion>() };

const initialState: QandaState = {
  qandas: [],
  qandaVotes: [],
  qandaListPageState: { status: 'loading', searchTerm: '' },
  ...noQuestions,
};

function changeList(state: QandaState, change: (list: QandaListPageState) => QandaListPageState): QandaState {
  return { ...state, qandaListPageState: change(state.qandaListPageState) };
}

function changeWindow(state: QandaState, change: (window: QuestionWindow) => QuestionWindow): QandaState {
  // `first` stays 0, because pages have no fixed numbers: new questions keep arriving at the top. Only the links of the
  // first and last page tell whether there are more pages.
  return { ...state, questionWindow: { ...change(state.questionWindow), first: 0 } };
}

/**
 * Returns how many pages stay loaded: `MAX_PAGES`, or more if most of their questions are answered and therefore not
 * listed. Otherwise, both ends of the short list would be visible, and each end would keep loading the page that the
 * other end has removed.
 */
function pagesToHold({ qandas, openQandaId, questionWindow }: QandaState, newPage: QandaQuestionPage): number {
  const { pages, pending } = questionWindow;
  const qanda = qandas.find(({ id }) => id === openQandaId);
  const nearestFirst = [newPage, ...(pending === 'top' ? pages : pages.toReversed())];
  const targetCount = Math.max(...nearestFirst.map(({ results }) => results.length));
  let listedCount = 0;
  const lastNeededIndex = nearestFirst.findIndex(({ results }) => {
    listedCount += qanda ? listedQuestions(qanda, results, [], {}).length : 0;
    return listedCount >= targetCount;
  });
  return lastNeededIndex < 0 ? Infinity : Math.max(MAX_PAGES, lastNeededIndex + 1);
}

export const qandaFeature = createFeature({
  name: 'qanda',
  reducer: createReducer(
    initialState,
    on(QandaListPageActions.enterPage, QandaListPageActions.leavePage, (state) =>
      changeList(state, () => initialState.qandaListPageState),
    ),
    on(QandaListPageActions.refreshPageData, (state) => changeList(state, refreshStarted)),
    on(QandaListPageActions.submitSearch, (state, search) => changeList(state, (list) => listSearched(list, search))),
    on(QandaApiActions.getQandaListPageDataSuccess, (state, { qandaModule, qandas }) =>
      changeList({ ...state, qandas }, (list) => ({ ...list, status: 'loaded', qandaModule })),
    ),
    on(QandaApiActions.getQandaListPageDataFailure, (state) => changeList(state, loadFailed)),

    on(QandaPageActions.enterPage, QandaPageActions.leavePage, (state) => ({ ...state, ...noQuestions })),
    on(QandaApiActions.getQandaPageDataSuccess, (state, { qandaSession, paginatedResponse, qandaVotes }) => ({
      ...state,
      qandas: [qandaSession],
      qandaVotes,
      openQandaId: qandaSession.id,
      isSortedByVotes: isSortedByVotes(qandaSession),
      questionWindow: createPageWindow(paginatedResponse),
    })),
    on(QandaApiActions.fetchSessionSuccess, (state, { qandaSession }) => ({
      ...state,
      qandas: [...state.qandas.filter(({ id }) => id !== qandaSession.id), qandaSession],
    })),

    on(QandaPageActions.scrollTo, (state, { position }) =>
      changeWindow(state, (window) => withRequestedPage(window, position)),
    ),
    on(QandaApiActions.fetchCursorPageSuccess, (state, { paginatedResponse }) =>
      changeWindow(state, (window) => withLoadedPage(window, paginatedResponse, pagesToHold(state, paginatedResponse))),
    ),
    on(QandaApiActions.fetchCursorPageFailure, (state) => changeWindow(state, withFailedPage)),
    on(QandaApiActions.refreshPagesSuccess, (state, { pages }) =>
      changeWindow(state, (window) => withReloadedPages(window, pages)),
    ),

    on(QandaApiActions.submitQuestionSuccess, (state, { qandaId, question }) =>
      question && qandaId === state.openQandaId
        ? changeWindow(state, (window) => withAddedRow(window, question))
        : state,
    ),
    on(QandaApiActions.realtimeQuestionMessage, (state, { message }) =>
      changeWindow(state, (window) => applyQuestionMessage(window, message, state.isSortedByVotes)),
    ),
    on(QandaApiActions.submitVoteSuccess, (state, { questionId, qandaVote, votesBefore }) => {
      // Increments the count only if it is unchanged, because a realtime message may have updated it before this
      // response arrived.
      const counted = (question: QandaQuestion) =>
        question.id === questionId && question.num_votes === votesBefore
          ? { ...question, num_votes: votesBefore + 1 }
          : question;
      return changeWindow({ ...state, qandaVotes: [...state.qandaVotes, qandaVote] }, (window) =>
        changeRows(window, (questions) => questions.map(counted)),
      );
    }),
  ),
});
