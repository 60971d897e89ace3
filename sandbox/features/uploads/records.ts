import { eventState } from '../../platform/event';

/** An event's file storage. */
export const fileStorageOf = eventState(() => ({
  /** The signature of each prepared form, and the one key that it may write. */
  signatures: new Map<string, string>(),
  /** By key: "temp/…" until an image is registered, then "images/…". */
  files: new Map<string, Uint8Array<ArrayBuffer>>(),
}));
