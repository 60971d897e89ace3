import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';

/** The addresses come whole in an invitation. Only one that is the API's gets the user's token. */
@Service()
export class VideoCallApiService {
  private readonly http = inject(HttpClient);

  acceptCall(url: string) {
    return this.http.post(url, {});
  }

  declineCall(url: string) {
    return this.http.post(url, {});
  }

  blockCaller(url: string) {
    return this.http.post(url, { block_user: true });
  }
}
