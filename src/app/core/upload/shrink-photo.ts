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
    const decoder = new ImageDecoder({ data: photo.stream(), type, ...size });
    const { image } = await decoder.decode();
    const scale = Math.min(1, maxWidth / image.displayWidth, maxHeight / image.displayHeight);
    const canvas = new OffscreenCanvas(Math.round(image.displayWidth * scale), Math.round(image.displayHeight * scale));
    canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
    image.close();
    decoder.close();
    const content = await canvas.convertToBlob({ type, quality: QUALITY });
    // A canvas makes no GIF, for example.
    return content.type === type ? new File([content], photo.name, { type: photo.type }) : photo;
  } catch (error) {
    console.warn(`The photo ${photo.name} could not be made smaller.`, error);
    return photo;
  }
}
