import { fileStorageOf } from '@sandbox/features/uploads/records';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, PHONE, test } from '../support/journey';

test.use(PHONE);

test('the user crops and uploads a picture, after an invalid file and a failed upload', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  // The cropper logs the error event of a file that it cannot read.
  expectedErrors.push(/^Event$/);
  await visit('/demo/user/profile', { as: CAST.maya });
  const picker = page.locator('pv-image-upload-picker');
  const failure = picker.getByText('Uh oh there was an error, please try again');
  const upload = page.getByRole('button', { name: 'Upload', exact: true });
  const photo = await page.screenshot();
  const choose = async (button: string | RegExp, buffer: Buffer) => {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      picker.getByRole('button', { name: button }).tap(),
    ]);
    await chooser.setFiles({ name: 'my photo.png', mimeType: 'image/png', buffer });
  };

  await choose('Replace', Buffer.from('not a picture'));
  await expect(page.getByText('Please upload a PNG, JPG or GIF.')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).last().tap();
  await expect(picker.getByRole('img')).toHaveAttribute('src', /portrait/);

  sandbox.traffic.fail('POST /api/apps/demo/images/from-temp-url/', { times: 1 });
  await choose('Replace', photo);
  await expect(upload).toBeEnabled();
  await expectAccessible(page);
  await upload.tap();
  await expect(failure).toBeVisible();

  await choose(/Uh oh/, photo);
  await upload.tap();
  await expect(picker.getByRole('img')).toHaveAttribute('src', /\/uploads\/demo\/\d+\.jpeg$/);
  expect([...fileStorageOf(demo).files.keys()].join()).toContain('-my%20photo.png');

  await picker.getByRole('button', { name: 'Remove' }).tap();
  await expect(picker.getByRole('button', { name: /^Upload a/ })).toBeVisible();
  // Scrolls to the end of the form for the automatic accessibility check. Anywhere else, the Save bar covers part of a
  // field.
  await page
    .locator('pv-user-profile-form section')
    .last()
    .evaluate((section) => section.scrollIntoView({ block: 'end', behavior: 'instant' }));
});

test('a small transparent logo gets a white background, even if the phone is rotated while cropping', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/user/profile', { as: CAST.maya });
  const logo = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 120, height: 160 });
    const context = canvas.getContext('2d');
    if (context) context.fillStyle = 'red';
    // Fills the square that is initially selected for cropping, except for its edge.
    context?.fillRect(20, 40, 80, 80);
    return canvas.toDataURL().split(',')[1] ?? '';
  });
  const picker = page.locator('pv-image-upload-picker');
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    picker.getByRole('button', { name: 'Replace' }).tap(),
  ]);
  await chooser.setFiles({ name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from(logo, 'base64') });
  const upload = page.getByRole('button', { name: 'Upload', exact: true });
  await expect(upload).toBeEnabled();
  await page.setViewportSize({ width: 844, height: 390 });
  await upload.tap();

  const picture = picker.getByRole('img');
  await expect(picture).toHaveAttribute('src', /\/uploads\/demo\/\d+\.jpeg$/);
  const [stored] = [...fileStorageOf(demo).files.values()];
  const colours = await page.evaluate(
    async (base64) => {
      const image = await createImageBitmap(await (await fetch(`data:image/jpeg;base64,${base64}`)).blob());
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
      context?.drawImage(image, 0, 0);
      // Rounds each colour channel, because JPEG changes the colours slightly.
      return [0.08, 0.3, 0.5, 0.7, 0.92].map((share) =>
        [...(context?.getImageData(share * image.width, share * image.height, 1, 1).data ?? [])]
          .map((channel) => Math.round(channel / 255))
          .join(''),
      );
    },
    Buffer.from(stored ?? []).toString('base64'),
  );
  expect(colours).toEqual(['1111', '1001', '1001', '1001', '1111']);
});

test('a photo that is too large is made smaller, and a GIF that is too large shows an error', async ({
  page,
  visit,
  demo,
}) => {
  const { files } = fileStorageOf(demo);
  await visit('/demo/note/1', { as: CAST.maya });
  const choose = async (name: string, mimeType: string, buffer: Buffer) => {
    const choosing = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Add Image' }).tap();
    await (await choosing).setFiles({ name, mimeType, buffer });
  };

  await choose('film.gif', 'image/gif', Buffer.from('GIF89a'.padEnd(6 * 1024 * 1024)));
  await expect(page.getByText('Image must be less than 5MB')).toBeVisible();
  await page.getByRole('alertdialog').getByRole('button').tap();
  expect(files.size).toBe(0);

  // Makes the photo larger than 5 MB, so that the app must shrink it before the upload. Decoders ignore the bytes after
  // the end of the image.
  const photo = Buffer.concat([await page.screenshot({ type: 'jpeg' }), Buffer.alloc(6 * 1024 * 1024)]);
  await choose('hall.jpg', 'image/jpeg', photo);
  await expect.poll(() => [...files.keys()].join()).toMatch(/hall\.jpg.*images/);
});

test('two users who upload pictures with the same file name each keep their own picture', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  const { files } = fileStorageOf(demo);
  const stored = (folder: string) => [...files.keys()].filter((key) => key.startsWith(folder));
  await visit('/demo/user/profile', { as: CAST.maya });
  const tom = await visitInSecondBrowser('/demo/user/profile', { as: CAST.tom });
  const release = sandbox.traffic.hold('/images/from-temp-url/');
  for (const phone of [page, tom]) {
    const picker = phone.locator('pv-image-upload-picker');
    const [chooser] = await Promise.all([
      phone.waitForEvent('filechooser'),
      picker.getByRole('button', { name: 'Replace' }).click(),
    ]);
    const buffer = await picker.getByRole('img').screenshot();
    await chooser.setFiles({ name: 'image.jpg', mimeType: 'image/png', buffer });
    const requestCount = sandbox.traffic.requests('/images/from-temp-url/').length;
    await phone.getByRole('button', { name: 'Upload', exact: true }).click();
    await expect.poll(() => sandbox.traffic.requests('/images/from-temp-url/').length).toBe(requestCount + 1);
  }
  release();
  await expect.poll(() => stored('images/')).toHaveLength(2);
  const [mayas, toms] = stored('images/').map((key) => files.get(key));
  expect(mayas).not.toEqual(toms);
});
