import { TestBed } from '@angular/core/testing';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { setUpStore } from '@testing/store-test-bed';
import { expect, test, vi } from 'vitest';
import { RondeloService } from './rondelo.service';

test("opens a room with a new invitation, and shows the server's message if that is rejected", () => {
  const open = vi.fn();
  const { respond, respondWithError, toasts } = setUpStore({ provide: UrlUtilityService, useValue: { open } });
  const rooms = TestBed.inject(RondeloService);
  const invitation = '/rooms/4/get-invite-token/';

  for (const body of [{ detail: 'The room is full.' }, {}]) {
    rooms.generateLinkAndOpenRoom(4);
    respondWithError(invitation, 400, body);
  }
  rooms.generateLinkAndOpenRoom(4);
  expect([4, 5].map((id) => rooms.isOpening(id))).toEqual([true, false]);
  respond(invitation, { host: 'https://rooms.example/t-', tenant_id: 'demo', room_id: 'r4', token: 'once' });

  expect(toasts()).toEqual(['The room is full.', 'TOAST_WARN_MESSAGE_DEFAULT']);
  expect(open.mock.calls).toEqual([['https://rooms.example/t-demo/room/r4/redeem/once', location.href]]);
});
