import { PDFDocument } from "pdf-lib";
import { embedFullFont, linesOf, printable } from "../../orders/pdf-marks.ts";

const [WIDTH, HEIGHT, MARGIN, LINE, SIZE] = [595, 842, 50, 15, 9];
/** Where a row's cells start; the last two end there instead, as figures do. */
const COLUMNS = [MARGIN, 170, 460, WIDTH - MARGIN];

/** A document of the bank's: a heading, then rows of up to four cells, over as many pages as they take. */
export async function bankPdf(name: string, heading: string, rows: string[][], title = heading): Promise<File> {
  const pdf = await PDFDocument.create();
  pdf.setTitle(title);
  const [font, bold] = await embedFullFont(pdf, [heading, ...rows.flat()].join(""));
  const widthOf = (text: string) => font.widthOfTextAtSize(text, SIZE);
  let page = pdf.addPage([WIDTH, HEIGHT]);
  page.drawText(heading, { x: MARGIN, y: HEIGHT - MARGIN - LINE, size: 18, font: bold });
  page.setFont(font);
  let y = HEIGHT - MARGIN - 3.5 * LINE;
  for (const row of rows) {
    if (y < MARGIN) {
      [page, y] = [pdf.addPage([WIDTH, HEIGHT]), HEIGHT - MARGIN];
      page.setFont(font);
    }
    for (const [at, cell] of row.entries()) {
      const text = /^[ -~]*$/.test(cell) ? cell : printable(cell, font);
      // A fact's value, such as a long reference, runs on below.
      const isFact = at === 1 && row.length === 2;
      const lines = isFact ? linesOf(text, font, SIZE, WIDTH - MARGIN - COLUMNS[1]!) : [text];
      page.drawText(lines.join("\n"), {
        x: COLUMNS[at]! - (at > 1 ? widthOf(text) : 0),
        y,
        size: SIZE,
        lineHeight: LINE,
      });
      y -= Math.max(0, lines.length - 1) * LINE;
    }
    y -= LINE;
  }
  return new File([new Uint8Array(await pdf.save())], name, { type: "application/pdf" });
}
