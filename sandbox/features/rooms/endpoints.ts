import { randomUUID } from 'node:crypto';
import { outsidePage } from '../../http/outside-page';
import { findByIdOr404, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { roomsOf } from './records';

export function registerRoomEndpoints({ api, site }: Routers): void {
  const roomNamesByToken = new Map<string, string>();

  api.get('/rondelo/rooms/', (c) => c.json(roomsOf(c.var.event)));
  api.get('/modules/:moduleId/rondelo/rooms/', (c) => c.json(roomsOf(c.var.event)));

  api.get('/rondelo/rooms/:id/get-invite-token/', (c) => {
    const { event, login, platform } = c.var;
    const room = findByIdOr404(roomsOf(event), c.req.param('id'));
    if (!login) throwHttpError(400, 'Log in to join a networking room.');
    const token = randomUUID();
    roomNamesByToken.set(token, room.name);
    return c.json({
      host: `${platform.thirdPartyOrigin}/outside/rooms/`,
      tenant_id: event.name,
      room_id: `${room.id}`,
      token,
    });
  });

  site.get('/outside/rooms/:tenant/room/:room/redeem/:token', (c) => {
    const name = roomNamesByToken.get(c.req.param('token'));
    roomNamesByToken.delete(c.req.param('token'));
    return c.html(
      name ? outsidePage(name, '<p>You have joined the room.</p>') : outsidePage('This invitation has been used'),
    );
  });
}
