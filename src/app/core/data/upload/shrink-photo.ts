/** More than this takes long to send from a full hall. */
export const LARGEST_PHOTO_BYTES = 5 * 1024 * 1024;

const QUALITY = 0.9;

/**
 * The same photo, upright and no larger than this, or as it was if the device cannot do it. Drawn from an element, the
 * photo of a good camera would take up to half a gigabyte of memory. The decoder makes it smaller as it reads it.
 */
export async function shrinkPhoto(photo: File, maxWidth = 1200, maxHeight = 1200): Promise<File> {
  try {
    // Plugins call it either.
    const type = photo.type.replace('jpg', 'jpeg');
    // The decoder knows a few sizes only, and gives the next smaller one.
    const size = { desiredWidth: 2 * maxWidth, desiredHeight: 2 * maxHeight };
    // Safari has no such decoder.
    const decoder = 'ImageDecoder' in window && new ImageDecoder({ data: photo.stream(), type, ...size });
    const image = decoder ? (await decoder.decode()).image : await createImageBitmap(photo);
    const [width, height] = 'width' in image ? [image.width, image.height] : [image.displayWidth, image.displayHeight];
    const scale = Math.min(1, maxWidth / width, maxHeight / height);
    const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
    canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
    image.close();
    if (decoder) decoder.close();
    const content = await canvas.convertToBlob({ type, quality: QUALITY });
    // A canvas makes no GIF, for example.
    return content.type === type ? new File([content], photo.name, { type: photo.type }) : photo;
  } catch (error) {
    console.warn(`The photo ${photo.name} could not be made smaller.`, error);
    return photo;
  }
}
