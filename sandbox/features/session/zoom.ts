import { randomUUID } from 'node:crypto';
import type { ZoomEntity, ZoomSignatureResponse } from '@features/session/zoom/zoom.model';
import { outsidePage } from '../../http/outside-page';
import { valueOr404, readBody, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';

const ENTITIES = new Map<string, ZoomEntity>([
  ['meetings/1', { id: 84_120_553_901, passcode: 'harbour', apikey: 'sandbox' }],
  ['webinars/1', { id: 91_377_204_668, passcode: 'horizon', apikey: 'sandbox' }],
]);

/**
 * Simulates the page that embeds Zoom. It confirms each configuration that the app sends, and its button asks the app
 * for a new signature.
 */
const EMBED_PAGE = `<p role="status">Connecting…</p>
<button type="button">Renew the signature</button>
<script>
  const tokens = new Set();
  const reply = (zoomResponseAction) => parent.postMessage({ zoomResponseAction }, '*');
  addEventListener('message', ({ source, data }) => {
    if (source !== parent) return;
    tokens.add(data.pv_token);
    document.querySelector('p').textContent =
      data.userName + ' is in meeting ' + data.meetingNumber + ' with signature ' + tokens.size + '.';
    reply(1);
  });
  document.querySelector('button').onclick = () => reply(0);
</script>`;

export function registerZoomEndpoints({ api, site }: Routers): void {
  api.get('/zoom/:kind/:id/', (c) => {
    requireLogin(c);
    return c.json(valueOr404(ENTITIES.get(`${c.req.param('kind')}/${c.req.param('id')}`)));
  });

  api.post('/zoom/signature/', async (c) => {
    requireLogin(c);
    const { meeting_number } = await readBody(c, { meeting_number: 'number', role: 'number' });
    valueOr404([...ENTITIES.values()].find(({ id }) => id === meeting_number));
    return c.json({ signature: randomUUID(), pv_jwt_token: randomUUID() } satisfies ZoomSignatureResponse);
  });

  // Serve the embed page at "/", because the app compares the origin of the page's messages with the page's whole URL.
  site.get('/', async (c, next) => {
    const isFramed = c.req.header('Sec-Fetch-Dest') === 'iframe';
    if (isFramed && new URL(c.req.url).origin === c.var.platform.thirdPartyOrigin) {
      return c.html(outsidePage('Online meeting', EMBED_PAGE));
    }
    await next();
    return undefined;
  });
}
