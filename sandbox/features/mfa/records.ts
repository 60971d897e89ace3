import type { UserAuthInfo } from '@core/authentication/authentication.model';
import type { MfaDevice } from '@core/authentication/mfa.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { settingsOf } from '../../platform/settings';
import { createTotpKey } from './totp';

interface SecondFactors {
  devices: (MfaDevice & { key: string })[];
  /** The key of the latest QR code. Removed once the user has added the device by entering a code. */
  offeredKey?: string;
  mailedCode?: string;
  /** The signatures of trusted browsers, which need no code. */
  trustedSignatures: string[];
}

const factorsByPerson = eventState(() => new Map<number, SecondFactors>());

export function secondFactorsOf(event: SandboxEvent, person: { id: number }): SecondFactors {
  const factors = factorsByPerson(event).get(person.id) ?? { devices: [], trustedSignatures: [] };
  factorsByPerson(event).set(person.id, factors);
  return factors;
}

export function addMfaDevice(event: SandboxEvent, person: { id: number }, key = createTotpKey()) {
  const device = { id: event.nextId(), device_name: 'Authenticator app', date_added: event.now(), key };
  secondFactorsOf(event, person).devices.unshift(device);
  return device;
}

/**
 * Returns whether the person has a device for security codes, and whether this login needs a code. With the `signature`
 * of a trusted browser, a login needs no code.
 */
export function secondFactorRequirement(
  event: SandboxEvent,
  person: { id: number },
  signature = '',
): UserAuthInfo['meta'] {
  const { devices, trustedSignatures } = secondFactorsOf(event, person);
  const has_mfa_device = devices.length > 0;
  const isRequired = has_mfa_device || ['email', 'authenticator'].includes(settingsOf(event).mfa_security ?? 'hide');
  return { has_mfa_device, mfa_required: isRequired && !trustedSignatures.includes(signature) };
}
