import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import fontkit from "@pdf-lib/fontkit";
import {
  breakTextIntoLines,
  concatTransformationMatrix,
  drawObject,
  popGraphicsState,
  pushGraphicsState,
} from "pdf-lib";
import type { PDFDocument, PDFFont, PDFPage } from "pdf-lib";
import QRCode from "qrcode";
import subsetFont from "subset-font";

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

/** Japanese letters and marks, in which lines also break where there is no blank. */
export const JAPANESE = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]/gu;

/** Everything up to the signs of money: a font has what it knows of these anyway. */
const LATIN = Array.from({ length: 0x20d0 - 0x20 }, (_, at) => String.fromCodePoint(0x20 + at)).join("");

/**
 * The plain and the bold cut of a font with all of Europe's letters, or with the text's Japanese ones. The built-in fonts
 * know only the Western ones.
 */
export function embedFullFont(pdf: PDFDocument, text: string): Promise<[PDFFont, PDFFont]> {
  pdf.registerFontkit(fontkit);
  const read = (file: string) => readFile(createRequire(import.meta.url).resolve(file));
  const european = async (cut: string) =>
    pdf.embedFont(new Uint8Array(await read(`dejavu-fonts-ttf/ttf/DejaVuSansCondensed${cut}.ttf`)), { subset: true });
  // Cut down beforehand: the PDF library loses most of this font's letters when it does so itself.
  const japanese = async (cut: string) => {
    const font = await read(`@expo-google-fonts/noto-sans-jp/${cut}/NotoSansJP_${cut}.ttf`);
    // Its digits for Japanese text would stand apart.
    return pdf.embedFont(new Uint8Array(await subsetFont(font, LATIN + text)), { features: { locl: false } });
  };
  return text.match(JAPANESE)
    ? Promise.all([japanese("400Regular"), japanese("700Bold")])
    : Promise.all([european(""), european("-Bold")]);
}

/** The text in lines that fit the room. */
export const linesOf = (text: string, font: PDFFont, size: number, room: number): string[] =>
  breakTextIntoLines(printable(text, font), [" ", ...new Set(text.match(JAPANESE))], room, (line) =>
    font.widthOfTextAtSize(line, size),
  ).map((line) => line.trimEnd());

/** A letter that the font lacks loses its accents, or becomes a question mark. */
export function printable(text: string, font: PDFFont): string {
  const known = font.getCharacterSet();
  const isKnown = (letter = "") => known.includes(letter.codePointAt(0) ?? 0);
  return [...text].map((letter) => [letter, letter.normalize("NFD")[0]].find(isKnown) ?? "?").join("");
}
