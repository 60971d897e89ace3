import { parseId } from '@core/api/http/api-path';
import { orderItems } from '@core/api/models/order-items';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { hasMorePages, windowRows } from '@core/data/paging/page-window';
import { RouterSelectors } from '@core/routing/router.selectors';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { createSelector } from '@ngrx/store';
import { selectParticipant } from './participant.selector';
import { qandaFeature } from './qanda.reducer';
import { isQuestionLimitReached, listedQuestions } from './question-rules';

const { selectQandas, selectQandaVotes, selectQandaListPageState, selectOpenQandaId, selectQuestionWindow } =
  qandaFeature;

const selectListView = createSelector(selectQandaListPageState, selectQandas, (list, all) => {
  const { status, searchTerm, qandaModule } = list;
  if (!qandaModule) return { status, qandas: [] };
  const { display, qandas: selectedIds, qanda_ordering } = qandaModule;
  const selected = display === 'specific' ? all.filter(({ id }) => selectedIds.includes(id)) : all;
  return { status, qandas: orderItems(filterItemsByTerm(selected, searchTerm, ['name']), qanda_ordering, selectedIds) };
});

const selectAllQuestions = createSelector(selectQuestionWindow, (window) => windowRows(window, ({ id }) => id));

const selectOpenQanda = createSelector(selectQandas, selectOpenQandaId, (qandas, qandaId) =>
  qandas.find(({ id }) => id === qandaId),
);

/** `undefined` until the page has loaded. */
const selectPageView = createSelector(
  selectOpenQanda,
  selectQuestionWindow,
  selectAllQuestions,
  selectQandaVotes,
  selectParticipant,
  AuthenticationSelectors.selectIsAuthenticated,
  (qanda, window, questions, votes, participant, isAuthenticated) =>
    qanda && {
      qanda,
      window,
      needsLogin: qanda.login_required && !isAuthenticated,
      bundles: listedQuestions(qanda, questions, votes, participant),
      /** May be true even if no question is listed, because a loaded page may contain only unlisted questions. */
      hasMore: qanda.display_on_mobile && hasMorePages(window, 'bottom'),
      questionLimitReached: isQuestionLimitReached(qanda, questions, participant),
    },
);

const selectQandaTitle = createSelector(
  selectQandas,
  RouterSelectors.selectRouteParam('qandaId'),
  (qandas, qandaId) => qandas.find(({ id }) => id === parseId(qandaId))?.name,
);

export const qandaSelectors = {
  selectAllQuestions,
  selectListView,
  selectOpenQanda,
  selectPageView,
  selectQandaTitle,
  selectQuestionWindow,
};
