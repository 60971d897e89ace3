import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { ZoomEntity, ZoomSignatureResponse } from '../zoom/zoom.model';

const ZOOM_ATTENDEE_ROLE = 0;

@Service()
export class SessionCallsApiService {
  private readonly api = inject(ApiClient);

  getVideoCallLink(appName: string, callId: number) {
    return this.api.post<{ video_call_link?: string | null }>(appName, apiPath`/video-calls/${callId}/join/`);
  }

  getZoomMeeting(appName: string, id: number) {
    return this.api.get<ZoomEntity>(appName, apiPath`/zoom/meetings/${id}/`);
  }

  getZoomWebinar(appName: string, id: number) {
    return this.api.get<ZoomEntity>(appName, apiPath`/zoom/webinars/${id}/`);
  }

  getZoomSignature(appName: string, meetingNumber: number) {
    return this.api.post<ZoomSignatureResponse>(appName, apiPath`/zoom/signature/`, {
      meeting_number: meetingNumber,
      role: ZOOM_ATTENDEE_ROLE,
    });
  }
}
