import {
  newSessionChatMessage,
  sessionChatOf,
  sessionChatSettingsOf,
  postSessionChatMessage,
} from '@sandbox/features/session/chat-records';
import { CAST } from '@sandbox/platform/cast';
import { presetLogin, medians, withPhone, withSandbox, type Suite } from './measure';

const MEASUREMENT_NAME = 'Session chat: paint a new message with 5,000 held';
const HISTORY_LENGTH = 5000;
const SESSION_ID = 205;

/** Runs in the page before the app: measures the time from a message on the socket to the frame that shows it. */
function measureMessages(): void {
  globalThis.WebSocket = class extends WebSocket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols);
      this.addEventListener('message', ({ data, timeStamp }) => {
        if (!String(data).includes('NewMessage')) return;
        const newest = () => document.querySelector('pv-chat-tab-message:last-child');
        const before = newest();
        void whenPainted(() => newest() !== before).then(
          (time) => (document.body.dataset['painted'] = String(time - timeStamp)),
        );
      });
    }
  };
}

export const sessionChat: Suite = (browser) =>
  withSandbox(async (sandbox) => {
    const event = sandbox.event('demo');
    const history = Array.from({ length: HISTORY_LENGTH }, (_, n) =>
      newSessionChatMessage(event, [4 + (n % 90), 1 + n / 100, `Remark ${n}`]),
    );
    sessionChatOf(event, SESSION_ID).push(...history);
    sessionChatSettingsOf(event).pageSize = HISTORY_LENGTH;

    const times = await medians(() =>
      withPhone(browser, { onHallWifi: false }, async (page) => {
        await presetLogin(page, sandbox, 'demo', CAST.tom);
        await page.addInitScript(measureMessages);
        await page.goto(`${sandbox.origin}/demo/modules/2/agenda/session/${SESSION_ID}`);
        await page.getByRole('tab', { name: 'Chat' }).dispatchEvent('click');
        await page.locator('pv-chat-tab-message').first().waitFor();
        // Waits until the chat's earlier messages are rendered, which isn't measured.
        await page.waitForTimeout(1500);

        postSessionChatMessage(
          event,
          SESSION_ID,
          newSessionChatMessage(event, [CAST.maya.id, 0, 'And one more thing']),
        );
        return {
          [MEASUREMENT_NAME]: Math.round(Number(await page.locator('body[data-painted]').getAttribute('data-painted'))),
        };
      }),
    );
    return [{ name: MEASUREMENT_NAME, value: times[MEASUREMENT_NAME] ?? NaN, unit: 'ms', limit: 100 }];
  });
