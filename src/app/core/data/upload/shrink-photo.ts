/** Larger photos are shrunk, because they would take long to upload on a crowded network. */
export const LARGEST_PHOTO_BYTES = 5 * 1024 * 1024;

const QUALITY = 0.9;

/**
 * Returns the photo upright and no larger than `maxWidth` and `maxHeight`, or unchanged if the browser can't shrink it.
 * `ImageDecoder` reduces the size while decoding. If the photo were loaded into an `img` element first, it could take
 * half a gigabyte of memory.
 */
export async function shrinkPhoto(photo: File, maxWidth = 1200, maxHeight = 1200): Promise<File> {
  try {
    // Some plugins return `image/jpg`, but only `image/jpeg` is a valid type.
    const type = photo.type.replace('jpg', 'jpeg');
    // Requests twice the size, because the decoder supports only a few sizes, and uses the next smaller size.
    const size = { desiredWidth: 2 * maxWidth, desiredHeight: 2 * maxHeight };
    // Safari has no `ImageDecoder`.
    const decoder = 'ImageDecoder' in window && new ImageDecoder({ data: photo.stream(), type, ...size });
    const image = decoder ? (await decoder.decode()).image : await createImageBitmap(photo);
    const [width, height] = 'width' in image ? [image.width, image.height] : [image.displayWidth, image.displayHeight];
    const scale = Math.min(1, maxWidth / width, maxHeight / height);
    const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale));
    canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
    image.close();
    if (decoder) decoder.close();
    const content = await canvas.convertToBlob({ type, quality: QUALITY });
    // Returns the original photo if a canvas can't encode its type, such as GIF.
    return content.type === type ? new File([content], photo.name, { type: photo.type }) : photo;
  } catch (error) {
    console.warn(`The photo ${photo.name} could not be shrunk.`, error);
    return photo;
  }
}
