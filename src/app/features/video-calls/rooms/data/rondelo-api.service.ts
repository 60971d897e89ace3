import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { RondeloRoom, RondeloTokenDetails } from './rondelo.model';

@Service()
export class RondeloApiService {
  private readonly api = inject(ApiClient);

  getRooms(app: string, moduleId: number) {
    return this.api.get<RondeloRoom[]>(app, apiPath`/modules/${moduleId}/rondelo/rooms/`);
  }

  getAllRooms(app: string) {
    return this.api.get<RondeloRoom[]>(app, apiPath`/rondelo/rooms/`);
  }

  getTokenDetails(app: string, roomId: number) {
    return this.api.getWithSideEffects<RondeloTokenDetails>(app, apiPath`/rondelo/rooms/${roomId}/get-invite-token/`);
  }
}
