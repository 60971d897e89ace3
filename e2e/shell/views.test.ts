import { CAST } from '@sandbox/platform/cast';
import { settingsOf } from '@sandbox/platform/settings';
import { waitForAnimations } from '../support/automatic-checks';
import { expectContrastInAllThemes } from '../support/contrast';
import { EXPERIMENTAL_MODE_ON, expectNoHorizontalScroll } from '../support/demo-page-steps';
import { expect, expectAccessible, NARROWEST_VIEWPORT, test } from '../support/journey';
import { openViaEmptyPage, softStep } from '../support/navigation';
import { ATTENDEE_VIEWS, openView, VISITOR_VIEWS } from '../support/views';

/** Runs in the page: returns elements that are cut off on the left or right of their dialog or the screen. */
function findCutOff(): string[] {
  const dialogs = document.querySelectorAll(
    'ion-modal, ion-popover, ion-alert, pv-chat-popup > section, pv-cookie-banner section',
  );
  return [...dialogs].flatMap((dialog) => {
    const frame = (dialog.shadowRoot?.querySelector('[part=content]') ?? dialog).getBoundingClientRect();
    const start = Math.max(frame.left, 0);
    const end = Math.min(frame.right, innerWidth);
    // Ignore cards in a horizontal strip, which may be cut off.
    return [...dialog.querySelectorAll(':not(pv-now-next-multi-dialog .strip *)')]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        return width > 1 && (left < start - 1 || right > end + 1);
      })
      .map((element) => element.outerHTML.slice(0, 120));
  });
}

for (const [locale, direction] of Object.entries({ 'en-GB': 'ltr', ar: 'rtl' })) {
  test.describe(`each tab, dialog and menu fits a 320 px wide screen, ${direction}`, () => {
    test.use({ locale, viewport: NARROWEST_VIEWPORT });

    for (const [group, views] of Object.entries({ ...ATTENDEE_VIEWS, 'login and visitors': VISITOR_VIEWS })) {
      test(group, async ({ page, visit, demo }) => {
        test.setTimeout(views.length * 15_000);
        const as = views === VISITOR_VIEWS ? undefined : CAST.maya;
        let isInApp = false;

        for (const view of views) {
          await softStep(view.name, async () => {
            if (isInApp) await openViaEmptyPage(page, view.path.replace('/demo/', ''));
            else await visit(view.path, { as, storage: EXPERIMENTAL_MODE_ON, firstTime: view.firstTime });
            isInApp = false;
            await openView(page, demo, view);
            const shown = page.locator(view.shows ?? 'ion-modal, ion-alert');
            await expect(shown.filter({ visible: true }).first()).toBeVisible();
            await expect(page.locator('ion-modal pv-loading-spinner')).toHaveCount(0);
            await expect(page.locator('html')).toHaveAttribute('dir', direction);
            await waitForAnimations(page);
            await expectNoHorizontalScroll(page);
            await expect.poll(() => page.evaluate(findCutOff), { message: 'cut off', timeout: 5000 }).toEqual([]);
            if (direction === 'ltr') {
              await expectAccessible(page, { contrast: false });
              await expectContrastInAllThemes(page, settingsOf(demo).theme);
            }
            // Open an attendee's next view without a reload, unless this view has failed or is marked `staysOpen`.
            // Visitors' views always start with a new visit, because the next view may be in another event, and the
            // visitor may have logged in.
            isInApp = !!as && !view.staysOpen;
          });
        }
      });
    }
  });
}
