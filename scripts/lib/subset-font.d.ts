declare module 'subset-font' {
  /** Resolves to a font that holds no more than the text's characters. */
  export default function subsetFont(
    font: Buffer,
    text: string,
    options: { targetFormat: 'woff2'; noLayoutClosure: boolean },
  ): Promise<Buffer>;
}
