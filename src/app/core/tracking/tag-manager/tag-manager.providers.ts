import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { TagManagerEffects } from './tag-manager.effects';
import { tagManagerFeature } from './tag-manager.reducer';

export function provideTagManager() {
  return [provideState(tagManagerFeature), provideEffects(TagManagerEffects)];
}
