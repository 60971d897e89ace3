import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { MfaDevice, MfaProof, MfaQrCode } from '@core/authentication/mfa.model';
import { WriteQueue } from '@core/data/writing/write-queue';

/** Manages the logged-in user's authenticator devices, and sends and checks one-time codes. */
@Service()
export class MfaApiService {
  private readonly api = inject(ApiClient);

  /** The queue for changes to the devices. If a change is stored while the list loads, the list is refetched. */
  readonly writes = new WriteQueue();

  getDevices(app: string) {
    return this.api.get<MfaDevice[]>(app, apiPath`/me/mfa-devices/`);
  }

  updateDevice(app: string, deviceId: number, patch: Pick<MfaDevice, 'device_name'>) {
    return this.api.patch<MfaDevice>(app, apiPath`/me/mfa-devices/${deviceId}/`, patch);
  }

  deleteDevice(app: string, deviceId: number) {
    return this.api.delete(app, apiPath`/me/mfa-devices/${deviceId}/`);
  }

  /** Each response has a new key, which replaces the previous one. */
  getQr(app: string) {
    return this.api.getWithSideEffects<MfaQrCode>(app, apiPath`/me/mfa-devices/qr-code/`);
  }

  /** Adds the device that generated the code. */
  calibrate(app: string, code: string) {
    return this.api.post<MfaDevice & MfaProof>(app, apiPath`/me/mfa-devices/calibrate/`, { otp_token: code });
  }

  /** Checks a code from a linked device or from an e-mail. */
  validate(app: string, code: string, rememberDevice: boolean) {
    return this.api.post<MfaProof>(app, apiPath`/me/mfa-devices/validate-token/`, {
      otp_token: code,
      remember_device: rememberDevice,
    });
  }

  sendEmail(app: string) {
    return this.api.post<unknown>(app, apiPath`/send-mfa-email/`);
  }
}
