import { sessionsOf } from '@sandbox/features/agenda/records';
import { companiesOf } from '@sandbox/features/companies/records';
import { htmlPagesOf } from '@sandbox/features/html/records';
import { infoPagesOf } from '@sandbox/features/info-pages/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { settingsOf } from '@sandbox/platform/settings';
import { expectNoHorizontalScroll } from '../support/demo-page-steps';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { button } from '../support/locators';
import { softStep } from '../support/navigation';

test('the home page counts down, enlarges its photos and opens modules', async ({ page, visit }) => {
  await visit('/demo');
  await expect(page.getByRole('timer')).toContainText(/Day\s*1\s*Hours\s*8\s*Minutes\s*44/);
  await page.clock.fastForward('10:00');
  await expect(page.getByRole('timer')).toContainText(/Minutes\s*34/);
  await expect(page.getByRole('link', { name: `@${CAST.priya.name}` })).toHaveAttribute('href', '/demo/people/3');
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Rooftop reception' }).press('Enter');
  await expect(page.getByRole('img', { name: 'Rooftop reception' }).last()).toHaveAttribute('src', /picture\.svg$/);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Close image' }).click();
  await expect(page.locator('ion-modal')).not.toBeAttached();

  await page.getByRole('button', { name: 'See what’s on today' }).press('Enter');
  await expect(page).toHaveURL(/\/modules\/2\/agenda/);
  await page.goBack();
  await page.getByRole('button', { name: /Pick your themes/ }).click();
  await expect(page.getByRole('dialog', { name: /filter/i })).toBeVisible();
});

test('the URL of a replaced home page offers a button to the new home page, even in an open app', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/modules/13/document', { as: CAST.maya });
  await expect(page.getByRole('link', { name: 'Welcome' })).toBeVisible();
  const next = 41;
  findByIdOr404(modulesOf(demo), MODULE_IDS.home).id = next;
  settingsOf(demo).homepage = { id: next };
  htmlPagesOf(demo).delete(MODULE_IDS.home);
  htmlPagesOf(demo).set(next, '<p>See you next year</p>');

  await page.getByRole('link', { name: 'Welcome' }).click();
  await expect(button(page, 'Take me home')).toBeVisible();
  await expect(page.locator('pv-notification')).toHaveCount(0);
  await button(page, 'Take me home').click();
  await expect(page.getByText('See you next year')).toBeVisible();
  await page.goto('/demo/modules/1/html');
  await button(page, 'Take me home').click();
  await expect(page.getByText('See you next year')).toBeVisible();
});

test('a 404 response for the home page does not interrupt the navigation to another page', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/modules/13/document', { as: CAST.maya });
  await expect(page.getByRole('link', { name: 'Welcome' })).toBeVisible();
  htmlPagesOf(demo).delete(MODULE_IDS.home);
  const release = sandbox.traffic.hold('/modules/1/html/');
  await page.getByRole('link', { name: 'Welcome' }).click();
  await expect.poll(() => sandbox.traffic.requests('/modules/1/html/')).toHaveLength(1);
  const chunkRequested = Promise.withResolvers<undefined>();
  const chunkReleased = Promise.withResolvers<undefined>();
  await page.route('**/chunk-*.js', async (route) => {
    chunkRequested.resolve(undefined);
    await chunkReleased.promise;
    await route.continue();
  });
  await page.getByRole('link', { name: 'Maps' }).click();
  await chunkRequested.promise;
  release();
  await expect.poll(() => sandbox.traffic.requests('/modules/1/html/')[0]?.status).toBe(404);
  await page.clock.runFor(500);
  chunkReleased.resolve(undefined);
  await expect(page.getByText('Exhibitor stands')).toBeVisible();
});

test.describe(() => {
  // Without the content security policy, only the sanitiser protects the page.
  test.use({ bypassCSP: true });

  test('hostile and invalid markup is removed, and the rest of the page works', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    htmlPagesOf(demo).set(
      MODULE_IDS.home,
      `<img src="x" alt="" onerror="console.error('ran')"><iframe srcdoc="<script>console.error('ran')</script>"></iframe>
    <p><pv-open-module id="../../../users/logout">Escape</pv-open-module></p>
    <pv-video videoid="1/../../edit-profile"></pv-video>
    <pv-countdown-timer target="never">Dropped</pv-countdown-timer>
    <pv-custom-html-element type="other">Dropped</pv-custom-html-element>
    <pv-custom-html-element type="lightbox-image" options="{">Kept</pv-custom-html-element>
    <p><pv-open-agenda-filter id="999">Gone</pv-open-agenda-filter></p>
    <p pv-open-module="${MODULE_IDS.documents}" id="own"><pv-countdown-timer target="${demo.inMinutes(5)}"></pv-countdown-timer></p>`,
    );
    await visit('/demo', { as: CAST.maya });

    await page.getByRole('button', { name: 'Escape' }).click();
    await page.getByRole('button', { name: 'Kept' }).click();
    await page.getByRole('button', { name: 'Gone' }).click();
    await expect(page.getByText('The agenda module is currently unavailable').first()).toBeVisible();
    await expect(page.getByText('An error has occurred: Not Found')).toBeVisible();
    await expect(page.getByText('Dropped')).toBeHidden();
    expect([...sandbox.traffic.requests('/logout'), ...sandbox.traffic.requests('/videos/')]).toEqual([]);

    await page.getByText('Event Starts In:').click();
    await expect(page.getByRole('button', { name: 'Delegate guide' })).toBeVisible();
  });
});

test("an organiser's page can submit a form, load a style sheet and link to its own sections", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const site = `${sandbox.thirdPartyOrigin}/organiser`;
  let submittedForm = '';
  await page.route(`${site}/**`, async (route) => {
    submittedForm = route.request().postData() ?? submittedForm;
    await (route.request().url().endsWith('.css')
      ? route.fulfill({
          contentType: 'text/css',
          headers: { 'access-control-allow-origin': '*' },
          body: '#title, header { color: rgb(1, 2, 3); }',
        })
      : route.fulfill({
          contentType: 'text/html',
          body: '<!doctype html><html lang="en"><title>Joined</title><main><h1>Joined</h1></main>',
        }));
  });
  const fields = ['name', 'title', 'action', 'method', 'target'];
  htmlPagesOf(demo).set(
    MODULE_IDS.home,
    `<link rel="stylesheet" href="${site}/summit.css">
    <h1 id="title">Welcome</h1>
    <p><a href="#parking">Where to park</a></p>
    <p style="height: 3000px">Much to read</p>
    <h2 id="parking">Parking</h2>
    <form action="${site}/join" method="post">
      ${fields.map((name) => `<label>${name} <input name="${name}" value="my ${name}"></label>`).join('')}
      <button name="submit" value="yes">Join</button>
    </form>`,
  );
  await visit('/demo');
  await expect(page.getByRole('heading', { name: 'Welcome' })).toHaveCSS('color', 'rgb(1, 2, 3)');
  await expect(page.getByRole('banner')).not.toHaveCSS('color', 'rgb(1, 2, 3)');

  const parking = page.getByRole('heading', { name: 'Parking' });
  await expect(parking).not.toBeInViewport();
  await page.getByRole('link', { name: 'Where to park' }).click();
  await expect(parking).toBeInViewport();
  await expect(parking).toBeFocused();
  await expect(page).toHaveURL(/\/demo\/modules\/1\/html$/);

  await page.getByRole('button', { name: 'Join' }).click();
  await expect(page.getByRole('heading', { name: 'Joined' })).toBeVisible();
  expect(Object.fromEntries(new URLSearchParams(submittedForm))).toEqual({
    ...Object.fromEntries(fields.map((name) => [name, `my ${name}`])),
    submit: 'yes',
  });
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test("an organiser's styles do not affect the app, and content that is too wide scrolls on its own", async ({
    page,
    visit,
    demo,
  }) => {
    const rules =
      'button, li, img { padding: 30px; background: #fff; color: #000 } * { font-family: serif !important }';
    const markup = `<style>${rules} } ${rules}</style><p>A plan of the hall</p>
      <div style="width: 640px"><a href="#a" style="float: right">The far end</a></div>
      <label>Remarks <textarea cols="60"></textarea></label>`;
    findByIdOr404(infoPagesOf(demo), 1).content_panels = [
      { title: 'Hall', content: markup },
      { title: 'Food', content: '<button>Menu of the day</button>' },
    ];
    Object.assign(findByIdOr404(companiesOf(demo), 1), { about: markup });
    htmlPagesOf(demo).set(MODULE_IDS.home, markup);

    for (const path of ['company/1', 'info-page/1', `modules/${MODULE_IDS.home}/html`]) {
      await softStep(path, async () => {
        await visit(`/demo/${path}`, { as: CAST.maya });
        await expect(page.getByRole('textbox', { name: 'Remarks' })).toBeInViewport({ ratio: 1 });
        const end = page.getByRole('link', { name: 'The far end' });
        await expect(end).not.toBeInViewport();
        await end.focus();
        await expect(end).toBeInViewport({ ratio: 1 });
        await expectNoHorizontalScroll(page);
        const appButton = page.getByRole('banner').getByRole('button').first();
        await expect(appButton).toHaveCSS('padding', '0px');
        await expect(appButton.locator('.material-icons')).toHaveCSS('font-family', /Material Icons/);
        if (path === 'info-page/1') await expect(button(page, 'Menu of the day')).toHaveCSS('padding', '30px');
      });
    }
  });

  test('iframes, images and video players get the right size and proportions', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const site = `${sandbox.thirdPartyOrigin}/embed`;
    await page.route(`${site}/**`, (route) =>
      route.request().url().endsWith('.svg')
        ? route.fulfill({
            contentType: 'image/svg+xml',
            body: '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="150"/>',
          })
        : route.fulfill({
            contentType: 'text/html',
            body: '<!doctype html><html lang="en"><title>Form</title><main><h1>Form</h1></main>',
          }),
    );
    const sizesOf = async (html: string) => {
      htmlPagesOf(demo).set(MODULE_IDS.home, html);
      await visit('/demo');
      const media = page.locator('.pv-html__content').locator('img, iframe');
      await expect(media.first()).toBeVisible();
      const areLoaded = () =>
        media.evaluateAll((elements) => elements.every((element) => !('complete' in element) || element.complete));
      await expect.poll(areLoaded).toBe(true);
      return media.evaluateAll((elements) =>
        elements.map(({ clientWidth, clientHeight }) => [clientWidth, clientHeight]),
      );
    };
    const fullPage = [390, 788];

    for (const wrapped of [
      (frame: string) => frame,
      (frame: string) => `<h1>Sign up</h1>${frame}`,
      (frame: string) => `<div style="height: 100%">${frame}</div>`,
    ]) {
      const frame = `<iframe title="Form" src="${site}/form" width="100%" height="100%">No <a href="${site}">frames</a></iframe>`;
      expect(await sizesOf(wrapped(frame))).toEqual([fullPage]);
    }
    const iframeInBox = `<div style="height: 1600px"><iframe title="Form" src="${site}/form" width="100%" height="100%"></iframe></div>`;
    const squareImages = `<style>img { height: auto }</style><img alt="" src="${site}/a.svg" width="600" height="600">
      <img alt="" src="${site}/a.svg" style="width: 600px; height: 100px; object-fit: cover">`;
    expect(await sizesOf(iframeInBox + squareImages)).toEqual([
      [390, 1600],
      [390, 195],
      [390, 65],
    ]);
    const sizes = await sizesOf(
      `<img alt="" src="${site}/a.svg" width="1200" height="600"><img alt="" src="${site}/a.svg" style="width: 1200px; height: 600px">
      <img alt="" src="${site}/a.svg" height="40"><img alt="" src="${site}/a.svg" width="780" height="10">
      <img alt="" src="${site}/a.svg" style="aspect-ratio: 1200/600; width: 50%" width="1200" height="600">
      <img alt="" src="${site}/a.svg" style="width: 100%; height: 100%"><img alt="" src="${site}/a.svg" width="100%" height="2">
      <div style="display: flex"><img alt="" src="${site}/a.svg" width="60" height="60"><p style="height: 90px">Ann</p></div>
      <iframe title="Film" src="${site}/film" width="780" height="400" allow="autoplay; picture-in-picture"></iframe>
      <iframe title="Form" src="${site}/form" width="780" height="400"></iframe>`,
    );
    expect(sizes).toEqual([
      [390, 195],
      [390, 195],
      [80, 40],
      [390, 5],
      [195, 98],
      [390, 195],
      [390, 2],
      [60, 60],
      [390, 200],
      [390, 400],
    ]);
  });

  test('a floating image next to a short text stays inside its section', async ({ page, visit, demo }) => {
    findByIdOr404(sessionsOf(demo), 203).description =
      '<img alt="Plan" style="float: left" width="100" height="200"><p>See you there.</p>';
    await visit('/demo/modules/2/agenda/session/203', { as: CAST.maya });
    const bottom = (await page.getByRole('img', { name: 'Plan' }).boundingBox())?.height ?? NaN;
    const text = page.locator('pv-session-description .pv-rich-text');
    expect((await text.boundingBox())?.height).toBeGreaterThanOrEqual(bottom);
  });
});

test('plain text has margins, and is light on a dark page except in a white box', async ({ page, visit, demo }) => {
  settingsOf(demo).theme.background_color = '#15101a';
  htmlPagesOf(demo).set(
    MODULE_IDS.home,
    `<h1>Welcome</h1><p>Doors open at <a href="#box">nine</a>.</p>
    <div id="box" style="background: white"><p>Bring your badge</p><a href="/demo/map/1">Find us</a></div><p style="color: yellow">By the harbour</p>
    <style>.card { background: white } .dark { background: #222 }</style>
    <div class="card"><p>Lunch</p></div><div class="dark"><p>Dinner</p></div><p class="MsoNormal">From a letter</p>`,
  );
  await visit('/demo');

  const light = 'rgb(255, 255, 255)';
  const dark = 'rgb(26, 28, 43)';
  const colours = { Welcome: light, nine: light, Dinner: light, 'Bring your badge': dark, Lunch: dark };
  const own = { 'Find us': 'rgb(95, 86, 210)', 'By the harbour': 'rgb(255, 255, 0)' };
  for (const [text, colour] of Object.entries({ ...colours, ...own })) {
    await expect(page.getByRole('main').getByText(text)).toHaveCSS('color', colour);
  }
  await expect(page.getByText('From a letter')).toHaveCSS('padding', '0px 16px');
  await expect(page.getByRole('heading', { name: 'Welcome' })).toHaveCSS('padding', '16px 16px 0px');
});

test("text is readable in an organiser's light and dark boxes on all kinds of pages", async ({ page, visit, demo }) => {
  const markup = `<style>.card { background: white } .dark { background: #222 }</style>
    <div style="background: white">Doors <a href="#a">open</a> <b style="background: #111">early</b></div>
    <table bgcolor="#ffffff"><tr><td>Lunch</td></tr></table><div class="card">Dinner</div><div class="dark">Party</div>
    <div style="background: linear-gradient(white, #dde)">Sunrise</div>
    <form class="card"><label>Guests <input name="children" value="2"></label></form>
    <p style="background: white; color: rgb(0, 0, 200)">Chosen</p>`;
  findByIdOr404(infoPagesOf(demo), 1).content_panels = [{ title: 'Hall', content: markup }];
  Object.assign(findByIdOr404(companiesOf(demo), 1), { about: markup });
  htmlPagesOf(demo).set(MODULE_IDS.home, markup);
  const { theme } = settingsOf(demo);
  const dark = { background_color: '#0b0b0f', default_text_color: '#f2f2f7', list_item_background_color: '#1c1c24' };

  for (const colours of [{ ...theme }, dark]) {
    Object.assign(theme, colours);
    for (const path of ['company/1', 'info-page/1', `modules/${MODULE_IDS.home}/html`]) {
      await softStep(`${path} on ${theme.background_color}`, async () => {
        await visit(`/demo/${path}`, { as: CAST.maya });
        await expect(page.getByText('Chosen')).toHaveCSS('color', 'rgb(0, 0, 200)');
        await expectAccessible(page);
        // The accessibility check skips text on gradients, so compare its colour with the colour of text on white.
        const onWhite = await page.getByText('Dinner').evaluate((element) => getComputedStyle(element).color);
        await expect(page.getByText('Sunrise')).toHaveCSS('color', onWhite);
      });
    }
  }
});

test('pasted text is readable on light and dark themes, and text over an image keeps its colour', async ({
  page,
  visit,
  demo,
}) => {
  const picture = '<img alt="" src="/assets/icons/app-icon.svg" style="width: 100%; height: 90px">';
  htmlPagesOf(demo).set(
    MODULE_IDS.home,
    `<style>
      h2 { margin: 0 }
      .marked { background: #ffff00 }
      .hero { position: relative; z-index: 0 }
      .hero::before { content: ''; position: absolute; inset: 0; z-index: -1; background: navy }
    </style>
    <p style="color: #000000"><span style="color: #000000; background-color: transparent">From a document</span>,
      <span class="marked">marked</span>, <span style="color: red">chosen</span></p>
    <p style="color: #000000 !important">From an e-mail</p>
    <div style="position: relative; color: rgb(236, 236, 236)">From a dark website</div>
    <div class="hero"><h2 style="color: white">In front</h2></div>
    <p style="color: oklch(0.985 0 0)">From a new one</p>
    <div style="position: relative">${picture}<h2 style="position: absolute; top: 0; color: white">Laid over</h2></div>
    ${picture}<h2 style="margin-top: -70px; margin-bottom: 40px; color: white">Moved up</h2>
    <div style="color: white">Welcome
      <div style="position: relative">${picture}<h2 style="position: absolute; top: 0">Handed down</h2></div></div>
    <div style="position: relative; height: 90px"><img alt="" src="/assets/icons/app-icon.svg" style="height: 100%">
      <h2 style="position: absolute; top: 0; color: white">Hi</h2></div>
    <h2 style="display: none; position: absolute; color: white">On the next slide</h2>
    <p style="display: none; color: #000000">In a folded answer</p>
    <h2 style="color: white; text-shadow: 0 0 3px black">Outlined</h2>`,
  );
  const { theme } = settingsOf(demo);
  const black = 'rgb(0, 0, 0)';
  const white = 'rgb(255, 255, 255)';
  const red = 'rgb(255, 0, 0)';
  const dark = 'rgb(26, 28, 43)';
  const light = 'rgb(242, 242, 247)';
  const always = {
    marked: black,
    chosen: red,
    'In front': white,
    'Laid over': white,
    'Moved up': white,
    'Handed down': white,
    Hi: white,
    'On the next slide': white,
    Outlined: white,
  };
  const inLight = {
    'From a document': black,
    'From an e-mail': black,
    'In a folded answer': black,
    'From a dark website': dark,
    'From a new one': dark,
    Welcome: dark,
  };
  const inDark = {
    'From a document': light,
    'From an e-mail': light,
    'In a folded answer': light,
    'From a dark website': 'rgb(236, 236, 236)',
    'From a new one': 'oklch(0.985 0 0)',
    Welcome: white,
  };

  for (const [colours, expected] of [
    [{}, inLight],
    [{ background_color: '#0b0b0f', default_text_color: '#f2f2f7', list_item_background_color: '#1c1c24' }, inDark],
  ]) {
    Object.assign(theme, colours);
    await visit('/demo');
    // Also checks the colours after a rotation, which runs `fixTextContrast` again.
    for (const size of [
      { width: 390, height: 844 },
      { width: 844, height: 390 },
    ]) {
      await page.setViewportSize(size);
      for (const [text, colour] of Object.entries({ ...always, ...expected }))
        await expect
          .soft(page.getByRole('main').getByText(text, { exact: text === 'marked' }))
          .toHaveCSS('color', colour);
    }
  }
  // Empties the page, because the automatic accessibility check at the end would report the outlined title.
  htmlPagesOf(demo).set(MODULE_IDS.home, '');
  await visit('/demo');
});

test('a page that fails to load shows a message, and loads on the next visit', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.traffic.fail('GET /api/apps/demo/modules/1/html/');
  await visit('/demo');
  await expect(page.getByRole('main').locator('pv-no-data')).toBeVisible();
  endFault();

  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(page.getByRole('searchbox')).toBeVisible();
  await page.getByRole('link', { name: 'Welcome' }).click();
  await expect(page.getByRole('heading', { name: 'Let’s build cities worth living in' })).toBeVisible();
});
