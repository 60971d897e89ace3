import { Pipe, type PipeTransform } from '@angular/core';

export const MimetypeIcon = {
  Text: 'description',
  Excel: 'grid_on',
  Image: 'image',
  PDF: 'insert_drive_file',
  Powerpoint: 'slideshow',
} as const;

export type FileKind = keyof typeof MimetypeIcon;

// The first match counts. The MIME types of all newer Office files contain "document", so even a newer Excel file has
// the icon for text.
const KINDS: [RegExp, FileKind][] = [
  [/document|word|text/, 'Text'],
  [/excel/, 'Excel'],
  [/image/, 'Image'],
  [/pdf/, 'PDF'],
  [/powerpoint/, 'Powerpoint'],
];

export function fileKindOf(mimetype: string | null | undefined): FileKind | undefined {
  return KINDS.find(([pattern]) => pattern.test(mimetype ?? ''))?.[1];
}

@Pipe({ name: 'mimetypeIcon' })
export class MimetypeIconPipe implements PipeTransform {
  transform(mimetype: string | null | undefined): string {
    return MimetypeIcon[fileKindOf(mimetype) ?? 'PDF'];
  }
}
