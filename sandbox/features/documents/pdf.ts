/**
 * Returns the PDF command that draws `text`, which must be plain ASCII. The origin of the coordinates is the bottom
 * left corner.
 */
export function pdfText(size: number, x: number, y: number, text: string): string {
  return `BT /F1 ${size} Tf ${x} ${y} Td (${text.replace(/[()\\]/g, '\\$&')}) Tj ET`;
}

/** Returns a PDF with a page for each title. */
export function drawPdf(titles: string[], footer: string): string {
  const drawings = titles.map(
    (title) =>
      `0.26 0.22 0.79 rg 0 200 842 395 re f 1 g ${pdfText(24, 56, 256, title)} 0.1 g ${pdfText(16, 56, 130, footer)}`,
  );
  return assemblePdf(drawings, 842, 595);
}

/** Returns a PDF with a page for each entry of `drawings`. A click anywhere on the last page opens `link`. */
export function assemblePdf(drawings: string[], width: number, height: number, link?: string): string {
  const annotation = `/Annots [<< /Subtype /Link /Rect [0 0 ${width} ${height}] /Border [0 0 0] /A << /S /URI /URI (${link}) >> >>]`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${drawings.length} /Kids [${drawings.map((_, index) => `${4 + 2 * index} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica-Bold >>',
    ...drawings.flatMap((drawing, index) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + 2 * index} 0 R ${link && index === drawings.length - 1 ? annotation : ''} >>`,
      `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
    ]),
  ];

  let body = '%PDF-1.4\n';
  let index = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  for (const [position, object] of objects.entries()) {
    index += `${String(body.length).padStart(10, '0')} 00000 n \n`;
    body += `${position + 1} 0 obj\n${object}\nendobj\n`;
  }
  return `${body}${index}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`;
}
