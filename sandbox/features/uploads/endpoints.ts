import { randomUUID } from 'node:crypto';
import type { RegisteredImage, UploadUrlResponse } from '@core/upload/upload.model';
import { found, readBody, refuse, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { storageOf } from './records';

const IMAGE_SIGNATURES = {
  '\xff\xd8': 'jpeg',
  '\x89PNG': 'png',
  GIF8: 'gif',
  RIFF: 'webp',
  BM: 'bmp',
  'II*': 'tiff',
  'MM\0*': 'tiff',
};

const bucketUrl = (event: SandboxEvent) => `${event.platform.origin}/storage/${event.name}/`;

export function uploadEndpoints({ api, site }: Routers): void {
  api.post('/get-upload-url/', async (c) => {
    requireLogin(c);
    const { filename } = await readBody(c, { filename: 'string' });
    const fields = { key: `temp/${filename}`, signature: randomUUID() };
    storageOf(c.var.event).signatures.set(fields.signature, fields.key);
    return c.json({ url: bucketUrl(c.var.event), fields } satisfies UploadUrlResponse);
  });

  site.post('/storage/:app/', async (c) => {
    if (c.req.header('Authorization')) refuse(400, 'A signed form takes no other credentials.');
    const { signatures, files } = storageOf(found(c.var.platform.findEvent(c.req.param('app'))));
    const form = await c.req.formData();
    const [file, signature] = [form.get('file'), form.get('signature')];
    if (!(file instanceof File) || [...form.keys()].at(-1) !== 'file') refuse(400, 'The file must come last.');
    const key = typeof signature === 'string' && signatures.get(signature);
    if (!key || key !== form.get('key')) refuse(403, 'The signature does not match.');
    files.set(key, new Uint8Array(await file.arrayBuffer()));
    return c.body(null, 204);
  });

  api.post('/images/from-temp-url/', async (c) => {
    requireLogin(c);
    const { event } = c.var;
    const { files } = storageOf(event);
    const { url } = await readBody(c, { app: 'string', url: 'string', name: 'string' });
    const content = files.get(url.replace(bucketUrl(event), '')) ?? refuse(400, { url: ['Nothing is stored there.'] });
    const name = `${event.nextId()}.${imageFormat(content) ?? refuse(400, { url: ['That is not an image.'] })}`;
    files.set(`images/${name}`, content);
    const image_url = `${event.platform.origin}/pictures/uploads/${event.name}/${name}`;
    return c.json({ app_image: { image_url } } satisfies RegisteredImage, 201);
  });

  site.get('/pictures/uploads/:app/:name', (c) => {
    const { files } = storageOf(found(c.var.platform.findEvent(c.req.param('app'))));
    const content = found(files.get(`images/${c.req.param('name')}`));
    return c.body(content, 200, { 'Content-Type': `image/${found(imageFormat(content))}` });
  });
}

function imageFormat(content: Uint8Array): string | undefined {
  const start = String.fromCharCode(...content.subarray(0, 4));
  return Object.entries(IMAGE_SIGNATURES).find(([signature]) => start.startsWith(signature))?.[1];
}
