import { eventState } from '../../platform/event';

export const fileStorageOf = eventState(() => ({
  /** The key under which each upload form may store a file, by the form's signature. */
  signatures: new Map<string, string>(),
  /** The files' contents by key. Uploads are stored under "temp/…", and registered images under "images/…". */
  files: new Map<string, Uint8Array<ArrayBuffer>>(),
}));
