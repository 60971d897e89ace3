import { eventState } from '../../platform/event';

/** An event's file storage. */
export const fileStorageOf = eventState(() => ({
  /** The key that each upload form may write, by the form's signature. */
  signatures: new Map<string, string>(),
  /** By key: "temp/…" until an image is registered, then "images/…". */
  files: new Map<string, Uint8Array<ArrayBuffer>>(),
}));
