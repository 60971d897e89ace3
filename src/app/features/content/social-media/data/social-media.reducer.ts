import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { socialAccountsOf } from './social-accounts';
import { SocialMediaApiActions, SocialMediaListPageActions, TwitterPageActions } from './social-media.actions';
import type { SocialMediaModuleSettings, TweetPage, TweetPageDirection } from './social-media.model';

interface ListPageState {
  status: LoadStatus;
  module?: SocialMediaModuleSettings;
}

interface TwitterPageState extends ListPageState {
  /** Newest first. */
  pages: TweetPage[];
  pending?: TweetPageDirection;
  failed?: TweetPageDirection;
}

const initialListPage: ListPageState = { status: 'loading' };
const initialTwitterPage: TwitterPageState = { status: 'loading', pages: [] };

const listPage = createReducer(
  initialListPage,
  on(SocialMediaListPageActions.enterPage, SocialMediaListPageActions.leavePage, () => initialListPage),
  on(SocialMediaApiActions.getSocialMediaListPageDataSuccess, (_, { socialMediaModule }): ListPageState => ({
    status: 'loaded',
    module: socialMediaModule,
  })),
  on(SocialMediaApiActions.getSocialMediaListPageDataFailure, loadFailed),
);

const twitterPage = createReducer(
  initialTwitterPage,
  on(TwitterPageActions.enterPage, TwitterPageActions.leavePage, () => initialTwitterPage),
  on(SocialMediaApiActions.getTwitterPageDataSuccess, (_, { page, module }): TwitterPageState => ({
    status: 'loaded',
    module,
    pages: [page],
  })),
  on(SocialMediaApiActions.getTwitterPageDataFailure, loadFailed),
  on(TwitterPageActions.getMoreTweets, (state, { direction }) => ({
    ...state,
    pending: direction,
    failed: undefined,
  })),
  on(SocialMediaApiActions.getMoreTweetsSuccess, ({ pending, ...state }, { page, direction }) => {
    if (!page?.statuses.length) return state;
    return { ...state, pages: direction === 'next' ? [...state.pages, page] : [page, ...state.pages] };
  }),
  on(SocialMediaApiActions.getMoreTweetsFailure, ({ pending, ...state }) => ({
    ...state,
    failed: pending,
  })),
);

const reducer = combineReducers({ listPage, twitterPage });

export const socialMediaFeature = createFeature({
  name: 'socialMedia',
  reducer,
  extraSelectors: ({ selectListPage, selectTwitterPage }) => {
    const selectPages = createSelector(selectTwitterPage, ({ pages }) => pages);
    // Creates a new array only when a page of tweets is added, because the loader at the list's end requests another
    // page for each new array. A new array after an empty response would cause endless requests.
    const selectTwitterStatuses = createSelector(selectPages, (pages) => pages.flatMap(({ statuses }) => statuses));
    const selectCursors = createSelector(selectPages, (pages) => ({
      max_id: pages.at(-1)?.max_id,
      since_id: pages[0]?.since_id,
    }));
    return {
      selectCursors,
      selectListView: createSelector(selectListPage, ({ status, module }) => ({
        status,
        accounts: module ? socialAccountsOf(module) : [],
      })),
      selectTwitterView: createSelector(
        selectTwitterPage,
        selectTwitterStatuses,
        selectCursors,
        ({ pages, ...page }, tweets, { max_id }) => ({ ...page, tweets, hasOlder: !!max_id }),
      ),
    };
  },
});
