import { inject, Service } from '@angular/core';
import { NativeBridgeService } from './native-bridge.service';
import { unlessCancelled } from './unless-cancelled';

export interface DownloadFileOptions {
  file: Blob;
  /** The name without an extension. `FilesService` adds the extension that fits the file's type. */
  fileName: string;
  appName: string;
}

/** Matches the names of files that the native build has exported, which contain a timestamp. */
const EXPORTED_FILE_NAME = /-\d{4}-\d\d-\d\dT[\d:.]+Z\./;

/** Maps MIME subtypes to file extensions, where the two differ. */
const EXTENSIONS: Partial<Record<string, string>> = {
  vcard: 'vcf',
  'x-vcard': 'vcf',
  'vnd.ms-excel': 'xls',
  'vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
};

/** Passes a file to the user: through the share sheet in a native build, as a download on the web. */
@Service()
export class FilesService {
  private readonly bridge = inject(NativeBridgeService);

  async downloadFile(options: DownloadFileOptions): Promise<void> {
    if (this.bridge.isNative) await this.downloadFileForNative(options);
    else this.downloadFileForWeb(options);
  }

  blobToBase64(file: Blob): Promise<string> {
    return new Promise((resolve, reject) => {
      const reader = new FileReader();
      reader.onload = () => resolve(reader.result as string);
      reader.onerror = () => reject(reader.error ?? new Error('The file could not be read.'));
      reader.readAsDataURL(file);
    });
  }

  getFileNameForOptions({ file, fileName, appName }: DownloadFileOptions): string {
    const subtype = file.type.split(';')[0]?.split('/')[1] ?? '';
    return `${fileName}-${appName}-${new Date().toISOString()}.${EXTENSIONS[subtype] ?? subtype}`;
  }

  private async downloadFileForNative(options: DownloadFileOptions): Promise<void> {
    const [{ Filesystem, Directory }, { Share }, data] = await Promise.all([
      this.bridge.fileSystem,
      this.bridge.share,
      this.blobToBase64(options.file),
    ]);
    const directory = Directory.Library;
    // Deletes earlier exports only now, because another app might read a shared file after the share sheet has closed.
    const { files } = await Filesystem.readdir({ path: '', directory }).catch(() => ({ files: [] }));
    const earlier = files.filter(({ name }) => EXPORTED_FILE_NAME.test(name));
    await Promise.allSettled(earlier.map(({ name }) => Filesystem.deleteFile({ path: name, directory })));

    // Removes the type, because older iPhones can't read a data URL whose type contains a space, such as "text/csv;
    // charset=utf-8".
    const text = data.slice(data.indexOf(',') + 1);
    const { uri } = await Filesystem.writeFile({ path: this.getFileNameForOptions(options), data: text, directory });
    await unlessCancelled(Share.share({ files: [uri] }));
  }

  private downloadFileForWeb(options: DownloadFileOptions): void {
    // The anchor isn't added to the document, where the app's click handler would treat it as a link.
    const anchor = document.createElement('a');
    anchor.download = this.getFileNameForOptions(options);
    anchor.href = URL.createObjectURL(options.file);
    anchor.click();
    URL.revokeObjectURL(anchor.href);
  }
}
