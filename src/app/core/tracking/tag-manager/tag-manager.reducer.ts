import { AppCoreActions } from '@core/app/app-core.actions';
import { environment } from '@environments/environment';
import { createFeature, createReducer, on } from '@ngrx/store';
import { TagManagerActions } from './tag-manager.actions';
import { TrackerName, type TrackingTag } from './tracking-tag.model';

/** Removes duplicate tags, whose hits would be counted twice, and tags without a token, which are disabled. */
function usableTags(tags: TrackingTag[]): TrackingTag[] {
  return tags.filter(
    (tag) => tag.token && tag === tags.find(({ tag_type, token }) => tag_type === tag.tag_type && token === tag.token),
  );
}

const initialState = {
  tags: usableTags([
    { id: 1, name: TrackerName.Default, token: environment.GOOGLE_ANALYTICS_UA, tag_type: 'ga' },
    { id: 2, name: TrackerName.Default, token: environment.GOOGLE_ANALYTICS_GA4, tag_type: 'gtag' },
  ]),
};

export const tagManagerFeature = createFeature({
  name: 'tagManager',
  reducer: createReducer(
    initialState,
    on(TagManagerActions.fetchTagsSuccess, (state, { tags }) => ({ tags: usableTags([...state.tags, ...tags]) })),
    on(AppCoreActions.initialiseApp, () => initialState),
  ),
});
