import { eventState } from '../../platform/event';

/** An event's file storage. */
export const fileStorageOf = eventState(() => ({
  /** For the signature of each upload form: the key under which the form may store a file. */
  signatures: new Map<string, string>(),
  /** The files' contents by key. Uploads are stored under "temp/…", and registered images under "images/…". */
  files: new Map<string, Uint8Array<ArrayBuffer>>(),
}));
