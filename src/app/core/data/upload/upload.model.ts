/** The URL and form fields with which the client may upload one file to temporary storage. */
export interface UploadUrlResponse {
  url: string;
  fields: Record<string, string>;
}

export interface RegisteredImage {
  app_image: { image_url: string };
}

export interface CreatedVideo {
  id: number;
  upload_url: string;
}

export interface ChunkedUpload {
  /** Cancels the chunk in flight, and sends no more. */
  abort(): void;
}

export type VideoUploadEvent =
  | { name: 'start'; instance: ChunkedUpload }
  | { name: 'progress'; /** From 0 to 100. */ progress: number }
  | { name: 'success'; id: number };
