import { eventState } from '../../platform/event';

/** An event's file storage. */
export const fileStorageOf = eventState(() => ({
  /** The file key for which each upload form is valid, by the form's signature. */
  signatures: new Map<string, string>(),
  /** By key. Uploads are stored under "temp/…", and registered images under "images/…". */
  files: new Map<string, Uint8Array<ArrayBuffer>>(),
}));
