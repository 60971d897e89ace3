import { createHmac, randomInt } from 'node:crypto';

const BASE32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const STEP_MS = 30_000;

export function createTotpKey(): string {
  return Array.from({ length: 16 }, () => BASE32.charAt(randomInt(BASE32.length))).join('');
}

/** Returns the code that an authenticator app shows for this key at the given time (RFC 6238). */
export function totp(key: string, milliseconds: number): string {
  const bits = key.replace(/./g, (letter) => BASE32.indexOf(letter).toString(2).padStart(5, '0'));
  const secret = Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => parseInt(byte, 2)));
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(milliseconds / STEP_MS)));
  const digest = createHmac('sha1', secret).update(counter).digest();
  const number = digest.readUInt32BE(digest.readUInt8(19) & 0xf) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, '0');
}

/** Also accepts the previous and the next code, because clocks differ and typing takes time. */
export function isValidTotp(key: string, code: string, milliseconds: number): boolean {
  return [-STEP_MS, 0, STEP_MS].some((drift) => totp(key, milliseconds + drift) === code);
}
