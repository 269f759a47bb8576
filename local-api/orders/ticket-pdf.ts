/*
 * Draws one PDF for a list of tickets, in the order of the list. A ticket with a design goes to
 * that design's own drawing function; the others get a page of fixed size with text and sponsors
 * on the left and the QR code on the right. Fonts, sponsors' marks and prepared designs are made
 * when first needed and shared by the later pages of the same PDF.
 */
import { PDFDocument, type PDFFont, type PDFImage, type PDFPage } from "pdf-lib";
import { sponsorsOfTicketType } from "../events/sponsors.ts";
import { storedFileAt } from "../kernel/uploads.ts";
import { nameOf } from "../names.ts";
import { sum } from "../rows.ts";
import { mainCurrencyOf, toMoneyText } from "../sales/figures.ts";
import { findOrder } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import { prepareDesign, ticketTextOf } from "../tickets/designs/design-pdf.ts";
import { designOf, type Design } from "../tickets/designs/designs.ts";
import type { EventRow, World } from "../world.ts";
import { printedStartOf, typeNameOf, venueOf } from "./order-forms.ts";
import { drawQrCode, embedFullFont, linesOf, printable } from "./pdf-marks.ts";

/** A ticket printer's 5.5 by 2 inches, in points. */
const [WIDTH, HEIGHT] = [396, 144];
const MARGIN = 14;
const CODE_SIZE = 112;

/** Nothing for a logo that is no stored PNG or JPEG. */
async function embedLogo(world: World, pdf: PDFDocument, address: string): Promise<PDFImage | undefined> {
  const file = storedFileAt(world, address);
  const bytes = await file?.arrayBuffer();
  // What isn't a PNG is tried as a JPEG, and bytes that can't be embedded give undefined, so a bad
  // logo doesn't stop the tickets.
  return bytes && (file?.type === "image/png" ? pdf.embedPng(bytes) : pdf.embedJpg(bytes)).catch(() => undefined);
}

/** Logos side by side, a name in place of a missing one, smaller where they are many. */
function drawSponsors(page: PDFPage, marks: (PDFImage | string)[], font: PDFFont, room: number): void {
  // At 28 points up and 16 high, the row fits between the holder's name at 50 and the price at 18.
  const [height, textSize, gap, y] = [16, 7, 8, 28];
  // A logo's width once it is 16 high: one of 200 by 50 pixels takes 64 points.
  const widthOf = (mark: PDFImage | string) =>
    typeof mark === "string" ? font.widthOfTextAtSize(mark, textSize) : (mark.width * height) / mark.height;
  // Marks and gaps of 320 points in a room of 256 shrink to 0.8. Without marks the division gives
  // Infinity, so the scale stays 1.
  const scale = Math.min(1, room / sum(marks, (mark) => widthOf(mark) + gap));
  let x = MARGIN;
  for (const mark of marks) {
    if (typeof mark === "string") page.drawText(mark, { x, y: y + 5 * scale, font, size: textSize * scale });
    else page.drawImage(mark, { x, y, width: widthOf(mark) * scale, height: height * scale });
    x += (widthOf(mark) + gap) * scale;
  }
}

/** A PDF of tickets whose QR codes the door reads: each in its design, or else as a ticket printer's strip. */
export async function drawTickets(
  world: World,
  event: EventRow,
  tickets: Item[],
  designFor = (ticket: Item): Design | undefined => designOf(world, event, ticket.typeId)?.document,
): Promise<Uint8Array> {
  const pdf = await PDFDocument.create();
  let fonts: [PDFFont, PDFFont] | undefined;
  const placeOf = (ticket: Item) => venueOf(world, event, ticket).displayName;
  const names = tickets.flatMap((ticket) => [typeNameOf(world, ticket), nameOf(ticket.holder), placeOf(ticket)]);
  const texts = tickets.flatMap((ticket) => ticketTextOf(world, ticket));
  // One pair of fonts serves all the strips, and a Japanese font is cut down to the letters given
  // here, so the words of every ticket go in before the first page.
  const words = [event.displayName, ...names, ...texts].join("");
  // 396 - 112 - 28 leaves 256 points for the text.
  const room = WIDTH - CODE_SIZE - 2 * MARGIN;
  const marks = new Map<string, PDFImage | string>();
  const prepared = new Map<Design, (ticket: Item) => Promise<void>>();

  for (const ticket of tickets) {
    const design = designFor(ticket);
    if (design) {
      // Prepared once for each design object, with all the tickets and not just this one.
      if (!prepared.has(design)) prepared.set(design, await prepareDesign(world, pdf, event, design, tickets));
      await prepared.get(design)!(ticket);
      continue;
    }
    const [plain, bold] = (fonts ??= await embedFullFont(pdf, words));
    const page = pdf.addPage([WIDTH, HEIGHT]);
    const currency = findOrder(world, ticket.orderId)?.currency ?? mainCurrencyOf(event);
    const price = toMoneyText(ticket.price - ticket.discount, currency);
    const text = ticketTextOf(world, ticket).flatMap((each) => linesOf(each, plain, 7, room));
    // The type's text shares 18 points of height: up to two lines are 9 apart, three are 6 apart
    // at size 4.8. The last one thus stays at 79 or higher, clear of the type's name at 66.
    const leading = Math.min(9, 18 / text.length);
    const lines: [parts: (string | undefined)[], y: number, size: number, font: PDFFont][] = [
      [[event.displayName], 116, 14, bold],
      [[printedStartOf(world, event, ticket), placeOf(ticket)], 100, 9, plain],
      ...text.map((line, at): (typeof lines)[number] => [[line], 97 - (at + 1) * leading, 0.8 * leading, plain]),
      [[typeNameOf(world, ticket), ticket.seatName], 66, 12, bold],
      [[nameOf(ticket.holder)], 50, 10, plain],
      [[price, ticket.id], MARGIN + 4, 8, plain],
    ];
    for (const [parts, y, size, font] of lines) {
      const text = printable(parts.filter(Boolean).join(" · "), font);
      // The width at size 1 tells the largest size that fits: a text 40 wide gets at most 256 / 40
      // = 6.4. An empty text has no width and keeps its size.
      page.drawText(text, { x: MARGIN, y, font, size: Math.min(size, room / font.widthOfTextAtSize(text, 1)) });
    }
    const sponsors = sponsorsOfTicketType(world, ticket.typeId);
    // Kept by the sponsor's id, so a logo is embedded once however many tickets show it.
    for (const { id, logo_url, sponsor_name } of sponsors.filter((one) => !marks.has(one.id)))
      marks.set(id, (await embedLogo(world, pdf, logo_url)) ?? printable(sponsor_name, plain));
    drawSponsors(
      page,
      sponsors.flatMap(({ id }) => marks.get(id) ?? []),
      plain,
      room,
    );
    // The code starts at 277 points, 7 beyond the end of the text's room, and is centred in height
    // with 16 points above and below.
    drawQrCode(page, ticket.id, WIDTH - CODE_SIZE - MARGIN / 2, (HEIGHT - CODE_SIZE) / 2, CODE_SIZE);
  }
  return pdf.save();
}
