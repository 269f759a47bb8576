/*
 * Sets plain text as a PDF: the text is wrapped to the width between the margins, then dealt out
 * over pages.
 */
import { PDFDocument } from "pdf-lib";
import { embedFullFont, linesOf } from "../orders/pdf-marks.ts";

const [WIDTH, HEIGHT, MARGIN, LINE, SIZE] = [595, 842, 60, 17, 11];

/** A plain document of one column, over as many pages as it takes. */
export async function paperPdf(name: string, text: string): Promise<File> {
  const pdf = await PDFDocument.create();
  pdf.setTitle(name);
  const [font] = await embedFullFont(pdf, text);
  const lines = text.split("\n").flatMap((line) => linesOf(line, font, SIZE, WIDTH - 2 * MARGIN));
  // 842 less both margins leaves 722, which at 17 a line holds 42 whole lines.
  const perPage = Math.floor((HEIGHT - 2 * MARGIN) / LINE);
  // The lower bound of 1 gives even an empty list of lines its page.
  for (let first = 0; first < Math.max(lines.length, 1); first += perPage) {
    const page = pdf.addPage([WIDTH, HEIGHT]);
    const shown = lines.slice(first, first + perPage).join("\n");
    page.drawText(shown, { x: MARGIN, y: HEIGHT - MARGIN, size: SIZE, lineHeight: LINE, font });
  }
  return new File([new Uint8Array(await pdf.save())], name, { type: "application/pdf" });
}
