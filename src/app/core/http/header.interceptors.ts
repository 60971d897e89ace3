import type { HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { AppCoreSelectors } from '../app-core/app-core.selectors';
import { CurrentLoginService } from '../authentication/current-login.service';
import { ContainerService } from '../container/container.service';
import { I18nTokenService } from '../i18n/i18n-token.service';
import { DeviceService } from '../native/device.service';
import { PortalService } from '../portal/portal.service';
import { DEVICE_HEADERS, entryPointOf } from './device-headers';

/** Proves that this device has passed the multi-factor check, so that "Trust this device" holds at the next login. */
export const otpSignatureInterceptor: HttpInterceptorFn = (request, next) => {
  const login = inject(CurrentLoginService);
  return next(withHeaders(request, { OTPSignature: login.mayReceiveCredentials(request.url) && login.otpSignature() }));
};

export const acceptLanguageInterceptor: HttpInterceptorFn = (request, next) => {
  const settings = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings)();
  const language = settings && (inject(I18nTokenService).get(settings.url_name) || settings.language);
  return next(withHeaders(request, { 'Accept-Language': language }));
};

export const deviceIdInterceptor: HttpInterceptorFn = (request, next) =>
  next(withHeaders(request, { [DEVICE_HEADERS.deviceId]: inject(DeviceService).getDeviceId() }));

export const appEntryPointInterceptor: HttpInterceptorFn = (request, next) => {
  if (/login|registration/.test(request.url)) return next(request);
  const store = inject(Store);
  const appName = store.selectSignal(AppCoreSelectors.selectAppName)();
  const isInContainer = inject(ContainerService).isRunningInContainer(appName);
  const portal = appName && inject(PortalService).getPortalConfigForApp(appName)?.portal;
  return next(
    withHeaders(request, {
      'X-ONESIGNAL-USER-ID': store.selectSignal(AppCoreSelectors.selectOneSignalUserId)(),
      [DEVICE_HEADERS.entryPoint]: entryPointOf(appName, isInContainer, portal),
    }),
  );
};

/** Leaves out an absent value, and one that no header can hold: a damaged stored record must not fail every request. */
function withHeaders(request: HttpRequest<unknown>, headers: Record<string, unknown>): HttpRequest<unknown> {
  return Object.entries(headers).reduce(
    (sent, [name, value]) =>
      typeof value === 'string' && /^[ -~]+$/.test(value) ? sent.clone({ setHeaders: { [name]: value } }) : sent,
    request,
  );
}
