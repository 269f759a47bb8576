import { PDFDocument, StandardFonts } from "pdf-lib";
import { printable } from "../../orders/pdf-marks.ts";

const [WIDTH, HEIGHT, MARGIN, LINE, SIZE] = [595, 842, 50, 15, 9];
/** Where a row's cells start; the last two end there instead, as figures do. */
const COLUMNS = [MARGIN, 150, 460, WIDTH - MARGIN];

/** A document of the bank's: a title, then rows of up to four cells, over as many pages as they take. */
export async function bankPdf(name: string, title: string, rows: string[][]): Promise<File> {
  const pdf = await PDFDocument.create();
  pdf.setTitle(title);
  const [font, bold] = [StandardFonts.Helvetica, StandardFonts.HelveticaBold].map((cut) => pdf.embedStandardFont(cut));
  let page = pdf.addPage([WIDTH, HEIGHT]);
  page.drawText(title, { x: MARGIN, y: HEIGHT - MARGIN, size: 18, font: bold });
  page.setFont(font!);
  let y = HEIGHT - MARGIN - 2 * LINE;
  for (const row of rows) {
    if (y < MARGIN) {
      [page, y] = [pdf.addPage([WIDTH, HEIGHT]), HEIGHT - MARGIN];
      page.setFont(font!);
    }
    for (const [at, cell] of row.entries()) {
      const text = /^[ -~]*$/.test(cell) ? cell : printable(cell, font!);
      page.drawText(text, { x: COLUMNS[at]! - (at > 1 ? font!.widthOfTextAtSize(text, SIZE) : 0), y, size: SIZE });
    }
    y -= LINE;
  }
  return new File([new Uint8Array(await pdf.save())], name, { type: "application/pdf" });
}
