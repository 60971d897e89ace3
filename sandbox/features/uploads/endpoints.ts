import { randomUUID } from 'node:crypto';
import type { RegisteredImage, UploadUrlResponse } from '@core/data/upload/upload.model';
import { HTTPException } from 'hono/http-exception';
import { valueOr404, readBody, throwHttpError, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { fileStorageOf } from './records';

const IMAGE_SIGNATURES = {
  '\xff\xd8': 'jpeg',
  '\x89PNG': 'png',
  GIF8: 'gif',
  RIFF: 'webp',
  BM: 'bmp',
  'II*': 'tiff',
  'MM\0*': 'tiff',
};

/** The size limit of the platform's upload forms, in bytes. */
const MAX_FILE_BYTES = 5 * 1024 * 1024;

/** Rejects an upload. The response is XML, because the file storage is a separate service with its own error format. */
function rejectUpload(status: 400 | 403, code: string, message: string): never {
  const body = `<?xml version="1.0" encoding="UTF-8"?>\n<Error><Code>${code}</Code><Message>${message}</Message></Error>`;
  throw new HTTPException(status, {
    res: new Response(body, { status, headers: { 'Content-Type': 'application/xml' } }),
  });
}

const bucketUrl = (event: SandboxEvent) => `${event.platform.apiOrigin}/storage/${event.name}/`;

export function registerUploadEndpoints({ api, site }: Routers): void {
  api.post('/get-upload-url/', async (c) => {
    requireLogin(c);
    const { filename } = await readBody(c, { filename: 'string' });
    const fields = { key: `temp/${filename}`, signature: randomUUID() };
    fileStorageOf(c.var.event).signatures.set(fields.signature, fields.key);
    return c.json({ url: bucketUrl(c.var.event), fields } satisfies UploadUrlResponse);
  });

  site.post('/storage/:app/', async (c) => {
    if (c.req.header('Authorization')) rejectUpload(400, 'InvalidArgument', 'Unsupported Authorization Type');
    const { signatures, files } = fileStorageOf(valueOr404(c.var.platform.findEvent(c.req.param('app'))));
    const form = await c.req.formData();
    const file = form.get('file');
    const signature = form.get('signature');
    if (!(file instanceof File) || [...form.keys()].at(-1) !== 'file') {
      rejectUpload(400, 'InvalidArgument', 'POST requires exactly one file upload per request.');
    }
    const key = typeof signature === 'string' && signatures.get(signature);
    if (!key || key !== form.get('key')) {
      rejectUpload(403, 'SignatureDoesNotMatch', 'The signature does not match the form.');
    }
    if (file.size > MAX_FILE_BYTES) {
      rejectUpload(400, 'EntityTooLarge', 'Your proposed upload exceeds the maximum allowed size');
    }
    files.set(key, new Uint8Array(await file.arrayBuffer()));
    return c.body(null, 204);
  });

  api.post('/images/from-temp-url/', async (c) => {
    requireLogin(c);
    const { event } = c.var;
    const { files } = fileStorageOf(event);
    const { url } = await readBody(c, { app: 'string', url: 'string', name: 'string' });
    const content =
      files.get(url.replace(bucketUrl(event), '')) ?? throwHttpError(400, { url: ['Nothing is stored there.'] });
    const name = `${event.nextId()}.${imageFormat(content) ?? throwHttpError(400, { url: ['That is not an image.'] })}`;
    files.set(`images/${name}`, content);
    const image_url = `${event.platform.apiOrigin}/pictures/uploads/${event.name}/${name}`;
    return c.json({ app_image: { image_url } } satisfies RegisteredImage, 201);
  });

  site.get('/pictures/uploads/:app/:name', (c) => {
    const { files } = fileStorageOf(valueOr404(c.var.platform.findEvent(c.req.param('app'))));
    const content = valueOr404(files.get(`images/${c.req.param('name')}`));
    return c.body(content, 200, { 'Content-Type': `image/${valueOr404(imageFormat(content))}` });
  });
}

function imageFormat(content: Uint8Array): string | undefined {
  const start = String.fromCharCode(...content.subarray(0, 4));
  return Object.entries(IMAGE_SIGNATURES).find(([signature]) => start.startsWith(signature))?.[1];
}
