import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { cardDesignOf, cardExchangesOf, toCardExchangeRecord } from '@sandbox/features/business-cards/records';
import { socialInfoOf } from '@sandbox/features/profile/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { toBuffer } from 'qrcode';
import { installFakeCamera } from '../support/camera';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';

const CARDS = '/demo/user/business-cards';
const CONNECTIONS = '/demo/user/event-connections';
const FAILURE = 'Something went wrong';
const NOT_A_BADGE = 'This doesn’t seem like a delegate badge QR code for this event.';

const selected = (page: Page) => page.locator('pv-user-business-cards-contact-selected');
const myCode = (page: Page) => page.getByRole('img', { name: 'My QR code' });

test('a user sends their card, and the recipient accepts, finds, annotates, downloads and deletes it', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  test.slow();
  await visit(CARDS, { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  await expect(page.getByRole('heading', { name: 'Pending requests 3' })).toBeVisible();

  const tom = await visitInSecondBrowser(`/demo/people/${CAST.maya.id}`, { as: CAST.tom });
  sandbox.traffic.fail('POST /api/apps/demo/peoples/1/exchange-cards/', { times: 1 });
  await button(tom, 'Exchange business cards').click();
  await expect(tom.locator('pv-modal').getByText('tom@example.com')).toBeVisible();
  await tom.getByLabel('Message', { exact: true }).fill('Lunch tomorrow?');
  await expectAccessible(tom);
  await button(tom, 'Send').click();
  await expect(tom.getByText(FAILURE)).toBeVisible();
  await expect(button(tom, 'Send')).toHaveCount(0);
  await button(tom, 'Exchange business cards').click();
  await expect(tom.getByLabel('Message', { exact: true })).toHaveValue('Lunch tomorrow?');
  await button(tom, 'Send').click();
  await expect(tom.getByText('Your exchange request has been sent successfully')).toBeVisible();

  const request = page.getByRole('listitem').filter({ hasText: 'Lunch tomorrow?' });
  await page.setViewportSize(PHONE.viewport);
  await page.getByRole('heading', { name: 'Your Contacts' }).evaluate((heading) => heading.scrollIntoView());
  await page.getByRole('button', { name: /Tom Lindqvist would like/ }).click();
  await expect(request).toBeInViewport();
  await page.setViewportSize({ width: 1440, height: 900 });
  await request.getByRole('button', { name: 'Accept' }).click();
  await expect(tom.getByText('Business Card Exchange Accepted')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Pending requests 3' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Your Contacts 15' })).toBeVisible();
  await expect(button(page, 'Tom Lindqvist')).toBeInViewport();

  await button(page, 'Sort cards alphabetically').click();
  await expect(selected(page)).toContainText('Bianca');
  await expect(button(page, 'Tom Lindqvist')).toHaveCount(0);
  await page.locator('pv-user-business-cards-contacts-list').getByRole('listitem').last().scrollIntoViewIfNeeded();
  await expect(button(page, 'Tom Lindqvist')).toBeAttached();
  await expectAccessible(page);

  // The second round checks that the same search term works again after the search was closed.
  for (const round of [1, 2]) {
    await button(page, 'Toggle search').click();
    await expect(page.getByRole('searchbox')).toBeFocused();
    await page.getByRole('searchbox').fill(' lindq ');
    await expect(page.getByRole('heading', { name: 'Your Contacts 1', exact: true })).toBeVisible();
    if (round === 2) break;
    await button(page, 'Toggle search').click();
    await expect(page.getByRole('heading', { name: 'Your Contacts 15' })).toBeVisible();
  }

  sandbox.traffic.fail('PATCH /api/apps/demo/me/business-cards/', { times: 1 });
  await button(page, 'Notes').click();
  await expect(page.locator('pv-modal')).toContainText('Lunch tomorrow?');
  await page.getByLabel('Notes for Tom Lindqvist').fill('Knows the tram tender');
  await button(page, 'Save').click();
  await expect(page.getByText(FAILURE)).toBeVisible();
  await expect(button(page, 'Save')).toHaveCount(0);
  await expect(selected(page)).toContainText('Unsaved Changes');
  await button(page, 'Notes').click();
  await expect(page.getByLabel('Notes for Tom Lindqvist')).toHaveValue('Knows the tram tender');
  await expect(page.locator('pv-modal').getByText('Unsaved Changes')).toBeVisible();
  const storeNotes = sandbox.traffic.hold('PATCH /api/apps/demo/me/business-cards/');
  await button(page, 'Save').click();
  await expect(page.getByText('Unsaved Changes')).toHaveCount(0);
  const downloaded = page.waitForEvent('download');
  await button(page, 'Download card').click();
  await expect(button(page, 'Download card')).toHaveAttribute('aria-busy', 'true');
  storeNotes();
  const file = await downloaded;
  expect(file.suggestedFilename()).toMatch(/^contact-demo-2026.*\.vcf$/);
  expect(await readFile(await file.path(), 'utf8')).toMatch(/FN:Tom Lindqvist.*NOTE:Knows the tram tender/s);

  await button(page, 'Delete card').click();
  await button(page, 'Confirm').click();
  await expect(page.getByText('There are no contacts matching your search')).toBeVisible();
});

test('the notes dialog keeps its contact when new contacts arrive', async ({ page, visit, demo }) => {
  await visit(CARDS, { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  const stack = page.locator('pv-user-business-cards-contacts-list').getByRole('listitem');
  // Selects the last contact in the list. Later, the test adds two contacts, which push this contact out of the
  // reloaded list.
  await stack.last().scrollIntoViewIfNeeded();
  await expect(stack).toHaveCount(13);
  await stack.last().getByRole('button').click();
  await button(page, 'Notes').click();
  const notes = page.getByRole('textbox', { name: /^Notes for/ });
  await expect(notes).toHaveValue('');

  const exchanges = cardExchangesOf(demo);
  for (const sender of [2, 3]) {
    const exchange = {
      id: 900 + sender,
      sender,
      receiver: 1,
      message: '',
      state: 'accepted',
      notes: { 1: 'Of another' },
    } as const;
    exchanges.unshift(exchange);
    demo.publishTo(CAST.maya, 'business_card_request_accepted', {
      event_type: 'business_card_request_accepted',
      request: toCardExchangeRecord(demo, exchange, CAST.maya),
    });
  }
  await expect(selected(page)).toContainText('Priya Raman');
  await expect(notes).toHaveValue('');
  await button(page, 'Close').click();
});

test.describe('after a chat, on a phone', () => {
  test.use(PHONE);

  test('the Back button restores the selected contact, however far down the list, and the search', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const { first_name, last_name } = Object.assign(personById(demo, 78), { chat_enabled: true });
    const isSelected = () => expect(selected(page)).toContainText(`${first_name} ${last_name}`);
    const stack = page.locator('pv-user-business-cards-contacts-list').getByRole('listitem');
    const requestCount = () => sandbox.traffic.requests('state_in=').length;
    const chatAndReturn = async () => {
      await selected(page).getByRole('button', { name: 'Chat' }).tap();
      await expect(page).toHaveURL(/\/chat/);
      const countBefore = requestCount();
      await page.goBack();
      await expect(page.getByRole('heading', { name: 'Your Contacts' })).toBeVisible();
      return countBefore;
    };
    await visit(CARDS, { as: CAST.maya });
    await waitForSubscribers(demo, { person: CAST.maya });
    await stack.last().scrollIntoViewIfNeeded();
    await expect(stack).toHaveCount(13);
    await stack.last().getByRole('button').tap();
    await isSelected();
    const countBefore = await chatAndReturn();
    await isSelected();
    await expect(button(page, 'Delete card')).toBeInViewport();
    await expect(stack).toHaveCount(13);
    await expect.poll(requestCount).toBe(countBefore + 1);

    await button(page, 'Toggle search').tap();
    await page.getByRole('searchbox').fill(last_name);
    await expect(stack).toHaveCount(0);
    await chatAndReturn();
    // The search field must not take the focus, because that would open the on-screen keyboard.
    await expect(page.getByRole('searchbox')).toHaveValue(last_name);
    await expect(page.getByRole('searchbox')).not.toBeFocused();
    await isSelected();
  });
});

test("a contact's phone, e-mail, website, video call and chat open, but a remote-desktop: link doesn't", async ({
  page,
  visit,
  demo,
}) => {
  const contact = Object.assign(personById(demo, 7), {
    phone: '+44 (20) 7946 0123',
    email: 'contact@example.com',
    chat_enabled: true,
    accepts_video_calls: true,
  });
  for (const link of socialInfoOf(demo).filter(({ profile }) => profile === contact.id))
    link.info = link.site === 'linkedin' ? 'https://linkedin.example/contact' : 'remote-desktop://evil.example';
  await visit(CARDS, { as: CAST.maya });

  const [call] = await Promise.all([page.waitForEvent('popup'), button(page, 'Start a video call').click()]);
  await expect(call.getByText('You have joined the call.')).toBeVisible();
  await call.close();

  const openedUrls: string[] = [];
  await page.exposeFunction('open', (url: string) => void openedUrls.push(url));
  // Prevents links from opening other applications. The browser would ask for confirmation, which blocks the page.
  await page.evaluate(() =>
    navigation.addEventListener('navigate', (event) => {
      if (event.destination.url.startsWith('http')) return;
      event.preventDefault();
      open(event.destination.url);
    }),
  );
  for (const name of ['Call this person', 'Send an email', 'instagram', 'linkedin'])
    await selected(page).getByRole('button', { name }).click();
  await expect
    .poll(() => openedUrls)
    .toEqual(['tel:+442079460123', 'mailto:contact@example.com', 'https://linkedin.example/contact']);

  await selected(page).getByRole('button', { name: 'Chat' }).click();
  await expect(page.getByRole('dialog', { name: 'Messages' })).toContainText(contact.last_name);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the user restyles their card, and a failed save keeps the changes', async ({ page, visit, demo, sandbox }) => {
    const design = cardDesignOf(demo, personById(demo, CAST.tom.id));
    const card = page.locator('pv-business-card');
    await visit(CARDS, { as: CAST.tom });
    await expect(page.getByText('You have no pending requests')).toBeVisible();
    await expect(page.getByText('You have no contacts yet')).toBeVisible();
    await button(page, 'Edit').tap();

    await button(page, 'Email').tap();
    await expect(card).not.toContainText('tom@example.com');
    await button(page, 'Purple').tap();
    await expect(card).toHaveCSS('background-image', /purple\.svg/);
    await button(page, 'Event').tap();
    await page.getByRole('group', { name: 'Custom text colour' }).getByRole('button').tap();
    await button(page, '#f4ecdc').tap();
    await expectAccessible(page);
    await button(page, 'Accept').tap();
    await expect(card).toHaveCSS('color', 'rgb(244, 236, 220)');

    sandbox.traffic.fail('PATCH /api/apps/demo/me/my-card/', { times: 1 });
    await button(page, 'Save Changes').tap();
    await expect(page.getByText('There was an error when saving your changes')).toBeVisible();
    await button(page, 'Save Changes').tap();
    await expect(page).toHaveURL(CARDS);
    expect(design).toMatchObject({ background: 'app', custom_text_color: '#f4ecdc' });
    await expect(card).toHaveCSS('background-image', /pictures\/scene/);

    await button(page, 'Edit').tap();
    await expect(button(page, 'Event')).toHaveAttribute('aria-pressed', 'true');
    for (const site of ['Twitter', 'LinkedIn', 'YouTube', 'Instagram']) await button(page, site).tap();
    await expect(button(page, 'Save Changes')).toBeDisabled();
  });

  test('while a save gets no response, the form stays usable and keeps its changes', async ({
    page,
    visit,
    sandbox,
  }) => {
    const card = page.locator('pv-business-card');
    const save = button(page, 'Save Changes');
    const releaseResponse = sandbox.traffic.hold('PATCH /api/apps/demo/me/my-card/');
    await visit(CARDS, { as: CAST.tom });
    await button(page, 'Edit').tap();
    await button(page, 'Purple').tap();
    await save.tap();
    await expect(save).toHaveAttribute('aria-busy', 'true');
    await page.clock.fastForward(60_000);
    await button(page, 'Navigation Back').tap();
    await expect(page).toHaveURL(CARDS);

    await button(page, 'Edit').tap();
    await expect(card).toHaveCSS('background-image', /purple\.svg/);
    await button(page, 'Email').tap();
    releaseResponse();
    await expect(save).not.toHaveAttribute('aria-busy', 'true');
    await expect(button(page, 'Email')).toHaveAttribute('aria-pressed', 'false');
    await save.tap();
    await expect(page).toHaveURL(CARDS);
    await expect(card).not.toContainText('tom@example.com');
    await expect(card).toHaveCSS('background-image', /purple\.svg/);
  });

  test('an uploaded logo and background appear in the preview and are saved', async ({ page, visit, demo }) => {
    const uploaded = /\/uploads\/demo\//;
    const card = page.locator('pv-business-card');
    const design = Object.assign(cardDesignOf(demo, personById(demo, CAST.tom.id)), { company_logo: '' });
    await visit(`${CARDS}/edit`, { as: CAST.tom });
    const buffer = await card.screenshot();

    for (const name of ['Company Logo', 'Custom background image']) {
      const group = page.getByRole('group', { name });
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), group.getByRole('button').tap()]);
      await chooser.setFiles({ name: 'picture.png', mimeType: 'image/png', buffer });
      await expect(group.getByRole('img')).toHaveAttribute('src', uploaded);
    }
    await expect(card).toHaveCSS('background-image', uploaded);
    await expect(card.locator('img').last()).toHaveAttribute('src', uploaded);

    await button(page, 'Save Changes').tap();
    await expect(page).toHaveURL(CARDS);
    expect(design.background).toBeNull();
    expect(design.custom_background).toMatch(uploaded);
    expect(design.company_logo).toMatch(uploaded);
  });

  test('closing the edit page with unsaved changes or a pending upload asks for confirmation', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const design = Object.assign(cardDesignOf(demo, personById(demo, CAST.tom.id)), { company_logo: '' });
    const releaseUpload = sandbox.traffic.hold('/images/from-temp-url/');
    const confirmation = page.getByRole('alertdialog', { name: 'Unsaved Changes' });
    const cancelLeaving = async (cancel = () => button(confirmation, 'Cancel').tap()) => {
      await button(page, 'Navigation Back').tap();
      await expect(confirmation).toBeVisible();
      await cancel();
      await expect(confirmation).toBeHidden();
      await expect(page).toHaveURL(`${CARDS}/edit`);
    };
    await visit(CARDS, { as: CAST.tom });
    await button(page, 'Edit').tap();
    await button(page, 'Phone Number').tap();
    await cancelLeaving(() => page.evaluate(() => history.back()));
    await cancelLeaving();
    sandbox.traffic.fail('PATCH /api/apps/demo/me/my-card/', { times: 1 });
    await button(page, 'Save Changes').tap();
    await expect(page.getByText('There was an error when saving your changes')).toBeVisible();
    await cancelLeaving();

    const logo = page.getByRole('group', { name: 'Company Logo' }).getByRole('button');
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), logo.tap()]);
    await chooser.setFiles({ name: 'picture.png', mimeType: 'image/png', buffer: await page.screenshot() });
    await expect(page.getByText('Uploading...')).toBeVisible();
    await button(page, 'Save Changes').tap();
    await expect(button(page, 'Save Changes')).toHaveAttribute('aria-busy', 'true');

    await cancelLeaving();
    releaseUpload();
    await expect(page).toHaveURL(CARDS);
    expect(design.company_logo).toMatch(/^http/);
    expect(design.profile_fields).not.toContain('phone');
  });

  test("scanning the code on a card's back adds a contact, even if the card's front fails to load", async ({
    page,
    visit,
    visitInSecondBrowser,
    sandbox,
  }) => {
    sandbox.traffic.fail('GET /api/apps/demo/me/my-card/');
    const camera = await installFakeCamera(page);
    const priya = await visitInSecondBrowser(CARDS, { as: CAST.priya });
    await button(priya, 'Scan').click();
    await visit(CARDS, { as: CAST.tom });
    await camera.showImage(await myCode(priya).screenshot({ animations: 'disabled' }));

    // Waits until the toast about the card that failed to load has closed, because a failed scan shows the same text.
    const toast = page.locator('pv-notification');
    await expect(toast).toContainText(FAILURE);
    await page.clock.fastForward(10_000);
    await expect(toast).toHaveCount(0);
    sandbox.traffic.fail('/business-cards/scan/', { times: 1 });
    await button(page, 'Scan').tap();
    await button(page, 'Open Scanner').tap();
    await expect(page.getByRole('alertdialog')).toContainText(FAILURE);
    await button(page, 'Try again').tap();
    await expect(page.getByText('Priya Raman has been added to your business cards.')).toBeVisible();
    expect(await camera.trackStates()).toEqual(['ended']);
    await button(page, 'Ok').tap();
    await expect(selected(page)).toContainText('priya@example.com');
  });

  test('a pending scan does not block the next one, and a failed scan offers a retry', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const camera = await installFakeCamera(page);
    await visit(CARDS, { as: CAST.tom });
    await button(page, 'Scan').tap();
    const scan = async (id: number) => {
      const countBefore = sandbox.traffic.requests('/scan/').length;
      await camera.showImage(await toBuffer(personById(demo, id).badge_code));
      // Clicks instead of tapping: the fake camera scans so fast that the next tap would count as a double tap.
      await button(page, 'Open Scanner').click();
      await expect.poll(() => sandbox.traffic.requests('/scan/')).toHaveLength(countBefore + 1);
      await expect(page.locator('pv-qr-scanner-modal')).toHaveCount(0);
    };
    const release = sandbox.traffic.hold('/scan/');
    await scan(3);
    await scan(7);
    release();
    const alert = page.getByRole('alertdialog');
    await expect(alert).toHaveCount(2);
    for (const remaining of [1, 0]) {
      await button(page, 'Ok').last().click();
      await expect(alert).toHaveCount(remaining);
    }

    sandbox.traffic.fail('/scan/', { status: 504, afterProcessing: true, times: 1 });
    await scan(11);
    await expect(alert).toContainText(FAILURE);
    await page.touchscreen.tap(20, 20);
    await page.keyboard.press('Escape');
    await page.clock.fastForward(60_000);
    await button(alert, 'Try again').click();
    await expect(alert).toContainText('has been added to your business cards');
    await button(page, 'Ok').click();
    await expect(page.getByRole('heading', { name: 'Your Contacts 3' })).toBeVisible();
  });

  test('a badge without a code is scanned by its URL, and connections are paged, sorted and deleted', async ({
    page,
    visit,
    visitInSecondBrowser,
    demo,
    sandbox,
  }) => {
    personById(demo, CAST.tom.id).badge_code = '';
    const camera = await installFakeCamera(page);
    const tom = await visitInSecondBrowser('/demo/user/badge', { as: CAST.tom });
    await visit(CONNECTIONS, { as: CAST.maya });
    await camera.showImage(await myCode(tom).screenshot({ animations: 'disabled' }));
    const contacts = page.locator('pv-user-badge-contact-card');

    await page.getByRole('button', { name: /scan a badge/ }).tap();
    await expect(page.getByText('Tom Lindqvist has been added to your contacts.')).toBeVisible();
    expect(JSON.stringify(sandbox.traffic.requests('/badge-scanned/'))).toMatch(/demo(\/|%2F)people(\/|%2F)2/);
    await button(page, 'Ok').tap();
    await expect(contacts.first()).toContainText('Tom Lindqvist');

    await contacts.nth(1).getByRole('button', { name: /more/i }).tap();
    await button(page, 'Delete').tap();
    await expect(contacts).toHaveCount(10);
    await expect(button(page, 'Delete')).toHaveCount(0);
    await page.locator('pv-scroll-loader').scrollIntoViewIfNeeded();
    await expect(contacts).toHaveCount(13);

    await button(page, 'Sort by alphabetical order').tap();
    await expect(contacts.first()).toContainText('Adaeze');
    await page.getByRole('searchbox').fill('nobody');
    await expect(page.getByText('No results found.')).toBeVisible();
  });

  test('a blocked camera, an early close and an unknown code leave the page usable and the camera off', async ({
    page,
    visit,
    sandbox,
  }) => {
    const camera = await installFakeCamera(page);
    const scan = page.getByRole('button', { name: /scan a badge/ });
    const close = async () => {
      await button(page, 'Close').tap();
      await expect(page.locator('pv-qr-scanner-modal')).toHaveCount(0);
    };
    await visit(CONNECTIONS, { as: CAST.tom });
    await expect(page.getByText("You haven't added any contacts yet.")).toBeVisible();

    await camera.setUnplugged(true);
    await scan.tap();
    await expect(page.getByText('We were unable to detect a camera')).toBeVisible();
    await close();
    await camera.setUnplugged(false);

    await camera.setPermissionDenied(true);
    await scan.tap();
    await expect(page.getByText("Please allow it in your browser's settings")).toBeVisible();
    await expectAccessible(page);
    await close();
    await camera.setPermissionDenied(false);

    const allow = await camera.holdPermissionPrompt();
    await scan.tap();
    await expect(page.getByText('Loading QR Scanner...')).toBeVisible();
    await close();
    await allow();
    await expect.poll(camera.trackStates).toEqual(['ended']);

    await camera.showImage(await toBuffer('https://cafe.example/menu'));
    const endFault = sandbox.traffic.fail('/badge-scanned/', { status: 0 });
    await scan.tap();
    await expect(page.getByRole('alertdialog')).toContainText(FAILURE);
    endFault();
    await button(page, 'Try again').tap();
    await expect(page.getByText(NOT_A_BADGE)).toBeVisible();
    expect(await camera.trackStates()).toEqual(['ended', 'ended']);
    await button(page, 'Ok').tap();
  });

  test('a list that fails to load shows an error, not an empty list', async ({ page, visit, sandbox }) => {
    for (const path of ['me/business-cards/', 'my-contacts/']) sandbox.traffic.fail(`GET /api/apps/demo/${path}`);
    for (const [path, cards] of [
      [CARDS, 2],
      [CONNECTIONS, 1],
    ] as const) {
      await visit(path, { as: CAST.maya });
      await expect(page.getByRole('main').getByRole('heading', { name: FAILURE })).toHaveCount(cards);
    }
  });

  test('a badge shows its QR code without a network, and its design as soon as that loads', async ({
    page,
    visit,
    sandbox,
  }) => {
    const label = page.getByText('Delegate', { exact: true });
    const endFault = sandbox.traffic.fail('/my-badge/', { status: 0 });
    await visit('/demo/user/badge', { as: CAST.maya });
    await expect(myCode(page)).toBeVisible();
    await expect(label).toBeHidden();
    endFault();
    await page.clock.fastForward(60_000);
    await expect(label).toBeVisible();

    const release = sandbox.traffic.hold('/my-badge/');
    await page.reload();
    await expect(page.getByRole('banner')).toBeVisible();
    await fastForwardUntil(page, (expectNow) => expectNow(myCode(page)).toBeVisible());
    await expect(label).toBeHidden();
    release();
    await expect(label).toBeVisible();
  });
});
