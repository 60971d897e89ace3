import { httpUrl } from '@core/content/links/safe-url';
import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { IframeActions, IframeApiActions } from './iframe.actions';
import type { IframeModuleSettings } from './iframe.model';

interface IframeState {
  status: LoadStatus;
  moduleId: number;
  /**
   * The settings of all iframe modules. The key is the module's id. If a reload fails, the page uses the earlier
   * settings.
   */
  modules: Partial<Record<number, IframeModuleSettings>>;
}

const initialState: IframeState = { status: 'loading', moduleId: 0, modules: {} };

export const iframeFeature = createFeature({
  name: 'iframe',
  reducer: createReducer(
    initialState,
    on(IframeActions.enterPage, (state, { moduleId }): IframeState => ({ ...state, status: 'loading', moduleId })),
    on(IframeApiActions.getIframeModulesSuccess, (state, { modules }): IframeState => ({
      ...state,
      status: 'loaded',
      modules: Object.fromEntries(modules.map((record) => [record.module, record])),
    })),
    on(IframeApiActions.getIframeModulesFailure, (state): IframeState => ({
      ...state,
      status: state.modules[state.moduleId] ? 'loaded' : 'failed',
    })),
  ),
  extraSelectors: ({ selectIframeState }) => ({
    selectView: createSelector(selectIframeState, ({ status, moduleId, modules }) => {
      const record = status === 'loaded' ? modules[moduleId] : undefined;
      const url = httpUrl(record?.iframe_url);
      return { status, url, empty: !!record && !url };
    }),
  }),
});
