import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';

/**
 * Answers an invitation, which brings the whole addresses for that. The user's token goes along only if they are the
 * API's.
 */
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
