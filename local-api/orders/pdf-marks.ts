import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import fontkit from "@pdf-lib/fontkit";
import { concatTransformationMatrix, drawObject, popGraphicsState, pushGraphicsState } from "pdf-lib";
import type { PDFDocument, PDFFont, PDFPage } from "pdf-lib";
import QRCode from "qrcode";

const PIXELS_PER_MODULE = 4;
const QUIET_MODULES = 4;

export function drawQrCode(page: PDFPage, text: string, x: number, y: number, size: number): void {
  const { modules } = QRCode.create(text);
  const side = (modules.size + 2 * QUIET_MODULES) * PIXELS_PER_MODULE;
  const moduleAt = (pixel: number) => Math.floor(pixel / PIXELS_PER_MODULE) - QUIET_MODULES;
  const pixels = new Uint8Array(side * side).map((_, at) => {
    const [row, column] = [moduleAt(Math.floor(at / side)), moduleAt(at % side)];
    const isInside = Math.min(row, column) >= 0 && Math.max(row, column) < modules.size;
    return isInside && modules.get(row, column) ? 0 : 255;
  });
  const { context } = page.doc;
  const form = { Subtype: "Image", Width: side, Height: side, BitsPerComponent: 8, ColorSpace: "DeviceGray" };
  const name = page.node.newXObject("Code", context.register(context.flateStream(pixels, form)));
  const place = concatTransformationMatrix(size, 0, 0, size, x, y);
  page.pushOperators(pushGraphicsState(), place, drawObject(name), popGraphicsState());
}

/** The plain and the bold cut of a font with all of Europe's letters. The built-in fonts know only the Western ones. */
export function embedFullFont(pdf: PDFDocument): Promise<[PDFFont, PDFFont]> {
  pdf.registerFontkit(fontkit);
  async function embed(cut: string) {
    const file = createRequire(import.meta.url).resolve(`dejavu-fonts-ttf/ttf/DejaVuSansCondensed${cut}.ttf`);
    return pdf.embedFont(new Uint8Array(await readFile(file)), { subset: true });
  }
  return Promise.all([embed(""), embed("-Bold")]);
}

/** A letter that the font lacks loses its accents, or becomes a question mark. */
export function printable(text: string, font: PDFFont): string {
  const known = font.getCharacterSet();
  const isKnown = (letter = "") => known.includes(letter.codePointAt(0) ?? 0);
  return [...text].map((letter) => [letter, letter.normalize("NFD")[0]].find(isKnown) ?? "?").join("");
}
