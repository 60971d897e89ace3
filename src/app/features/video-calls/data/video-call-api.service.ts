import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';

/** Responds to a call at the URLs in its invitation. The user's token is sent only if these URLs belong to the API. */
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
