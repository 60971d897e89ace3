import type { HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { inject } from '@angular/core';
import { DEVICE_HEADERS, entryPointOf } from '@core/api/http/device-headers';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { ContainerService } from '@core/app/environment/container.service';
import { I18nTokenService } from '@core/app/i18n/i18n-token.service';
import { PortalService } from '@core/app/portal/portal.service';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { DeviceService } from '@core/device/native/device.service';
import { Store } from '@ngrx/store';

/**
 * Sends the proof that the user has passed two-factor authentication on this device. The server may reject requests
 * without this proof. If the user has chosen "Trust this device", the proof also replaces the code at later logins.
 */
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

/**
 * Omits missing values, and values that are invalid in a header. Otherwise, a damaged stored value would make every
 * request fail.
 */
function withHeaders(request: HttpRequest<unknown>, headers: Record<string, unknown>): HttpRequest<unknown> {
  return Object.entries(headers).reduce(
    (sent, [name, value]) =>
      typeof value === 'string' && /^[ -~]+$/.test(value) ? sent.clone({ setHeaders: { [name]: value } }) : sent,
    request,
  );
}
