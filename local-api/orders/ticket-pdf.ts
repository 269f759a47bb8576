import {
  concatTransformationMatrix,
  drawObject,
  PDFDocument,
  popGraphicsState,
  pushGraphicsState,
  StandardFonts,
} from "pdf-lib";
import type { PDFFont, PDFPage } from "pdf-lib";
import QRCode from "qrcode";
import { nameOf } from "../sales/customers.ts";
import { mainCurrencyOf, toMoneyText } from "../sales/figures.ts";
import { findOrder } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import type { EventRow, World } from "../world.ts";
import { typeNameOf } from "./order-forms.ts";

/** A ticket printer's 5.5 by 2 inches, in points. */
const [WIDTH, HEIGHT] = [396, 144];
const MARGIN = 14;
const CODE_SIZE = 112;
const PIXELS_PER_MODULE = 4;
const QUIET_MODULES = 4;

function drawQrCode(page: PDFPage, text: string, x: number, y: number, size: number): void {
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

/** The built-in fonts know Western letters only: another loses its accents, or becomes a question mark. */
function printable(text: string, font: PDFFont): string {
  const known = font.getCharacterSet();
  const isKnown = (letter = "") => known.includes(letter.codePointAt(0) ?? 0);
  return [...text].map((letter) => [letter, letter.normalize("NFD")[0]].find(isKnown) ?? "?").join("");
}

/** A PDF with one page for each ticket, whose QR code the door reads. */
export async function drawTickets(world: World, event: EventRow, tickets: Item[]): Promise<Uint8Array> {
  const pdf = await PDFDocument.create();
  const plain = pdf.embedStandardFont(StandardFonts.Helvetica);
  const bold = pdf.embedStandardFont(StandardFonts.HelveticaBold);
  const room = WIDTH - CODE_SIZE - 2 * MARGIN;

  for (const ticket of tickets) {
    const page = pdf.addPage([WIDTH, HEIGHT]);
    const currency = findOrder(world, ticket.orderId)?.currency ?? mainCurrencyOf(event);
    const price = toMoneyText(ticket.price - ticket.discount, currency);
    const lines: [parts: (string | undefined)[], y: number, size: number, font: PDFFont][] = [
      [[event.displayName], 116, 14, bold],
      [[event.startDate?.slice(0, 16), event.venue?.displayName], 100, 9, plain],
      [[typeNameOf(world, ticket), ticket.seatName], 66, 12, bold],
      [[nameOf(ticket.holder)], 50, 10, plain],
      [[price, ticket.id], MARGIN + 4, 8, plain],
    ];
    for (const [parts, y, size, font] of lines) {
      const text = printable(parts.filter(Boolean).join(" · "), font);
      page.drawText(text, { x: MARGIN, y, font, size: Math.min(size, room / font.widthOfTextAtSize(text, 1)) });
    }
    drawQrCode(page, ticket.id, WIDTH - CODE_SIZE - MARGIN / 2, (HEIGHT - CODE_SIZE) / 2, CODE_SIZE);
  }
  return pdf.save();
}
