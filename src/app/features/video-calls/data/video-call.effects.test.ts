import { TestBed } from '@angular/core/testing';
import type { IncomingCall } from '@core/api/models/realtime.model';
import { provideEffects } from '@ngrx/effects';
import { setUpStore } from '@testing/store-test-bed';
import { expect, test, vi } from 'vitest';
import { VideoCallActions } from './video-call.actions';
import { VideoCallEffects } from './video-call.effects';
import { VideoCallService } from './video-call.service';

const call = (name: string) =>
  ({ accept_call_endpoint: `/accept/${name}/`, video_call_link: `https://meet.example/${name}` }) as IncomingCall;

test('the window opens the call that was accepted last, even if it was accepted twice', () => {
  const { dispatch, requests } = setUpStore(provideEffects(VideoCallEffects));
  const setUrl = vi.spyOn(TestBed.inject(VideoCallService), 'setUrl').mockReturnValue();
  for (const name of ['a', 'b', 'b']) dispatch(VideoCallActions.acceptCall({ incomingCall: call(name) }));
  for (const sent of requests('/accept/')) sent.flush({});
  expect(setUrl.mock.calls).toEqual([['https://meet.example/b']]);
});
