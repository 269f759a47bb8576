/*
 * Turns a ticket design into PDF pages. prepareDesign embeds the fonts for text and headings, then
 * returns a function to call once for each ticket; pictures are loaded when a block or layer first
 * asks for them and shared from then on. A block becomes a Piece, which is measured when it is
 * made and drawn later, so the page loop can choose a page break in between. Positions are points
 * counted from the page's top left corner, and they are turned round at the moment of drawing,
 * because pdf-lib counts upwards from the bottom.
 */
import fontkit from "@pdf-lib/fontkit";
import { StandardFonts, type PDFDocument, type PDFFont, type PDFPage } from "pdf-lib";
import { brandKitOf, guidelinesOf } from "../../brands/guidelines.ts";
import { sponsorsOfTicketType } from "../../events/sponsors.ts";
import { storedBytesAt } from "../../kernel/uploads.ts";
import { nameOf } from "../../names.ts";
import { printedStartOf, typeNameOf, venueOf } from "../../orders/order-forms.ts";
import { drawQrCode, embedFullFont, JAPANESE, linesOf, printable } from "../../orders/pdf-marks.ts";
import { sum } from "../../rows.ts";
import { findOrder } from "../../sales/ledger.ts";
import type { Item } from "../../sales/records.ts";
import { ticketTypes } from "../inventory.ts";
import type { EventRow, World } from "../../world.ts";
import type { Block, Design } from "./designs.ts";
import { addLink, colourOf, loadPicture, type Box, type Picture } from "./pictures.ts";

/**
 * Points in a millimetre: the usual logo height of 14 mm comes to about 39.7 points.
 */
const MM = 72 / 25.4;
const MARGIN = 40;
const GAP = 14;
const LEADING = 1.3;
/**
 * The share of the free room that goes before a line or a picture. Left has no entry, and the
 * lookups turn that into 0.
 */
const SHARE_BEFORE: Record<string, number | undefined> = { center: 0.5, right: 1 };

/**
 * The plain cut comes first and the bold one second, the order in which the callers of loadFont
 * take them apart. A key not listed here is looked up among the brand's own fonts.
 */
const BUILT_IN: Record<string, StandardFonts[] | undefined> = {
  helvetica: [StandardFonts.Helvetica, StandardFonts.HelveticaBold],
  times: [StandardFonts.TimesRoman, StandardFonts.TimesRomanBold],
  timesItalic: [StandardFonts.TimesRomanItalic, StandardFonts.TimesRomanBoldItalic],
  courier: [StandardFonts.Courier, StandardFonts.CourierBold],
};

/** The plain and the bold cut. A brand's font that can't be read gives way to the usual one. */
async function loadFont(world: World, pdf: PDFDocument, brandId: string, key = "helvetica"): Promise<PDFFont[]> {
  const builtIn = BUILT_IN[key];
  if (builtIn) return builtIn.map((name) => pdf.embedStandardFont(name));
  try {
    // The place found in the kit's fonts is used in the guidelines' typography, so both lists must
    // keep the same order. An unknown key gives -1; reading the url of that undefined entry
    // throws, and the catch takes over.
    const place = brandKitOf(world, brandId).fonts.findIndex((font) => font.usable && font.key === key);
    pdf.registerFontkit(fontkit);
    const font = await pdf.embedFont(await storedBytesAt(world, guidelinesOf(world, brandId).typography[place]!.url), {
      subset: true,
    });
    return [font, font];
  } catch {
    // Without a key this asks for Helvetica, which is built in, so the second call can't end up
    // here again.
    return loadFont(world, pdf, brandId);
  }
}

/** Something that knows its height before it is drawn. */
interface Piece {
  height: number;
  /**
   * x and y give the piece's top left corner, with y counted down from the top of the page.
   */
  draw: (page: PDFPage, x: number, y: number) => void;
}

const space = (height: number): Piece => ({ height, draw() {} });

/**
 * Falsy entries are dropped, which lets callers write a condition in front of a piece. With
 * nothing left the height is 0.
 */
function stack(...given: (Piece | false | "" | undefined)[]): Piece {
  const pieces = given.filter((piece) => !!piece);
  return {
    height: sum(pieces, ({ height }) => height),
    // The running top goes from piece to piece: heights of 10 and 20 drawn at 40 start at 40 and
    // 50.
    draw: (page, x, y) => void pieces.reduce((top, piece) => (piece.draw(page, x, top), top + piece.height), y),
  };
}

function fill(page: PDFPage, box: Box, colour?: string, border?: string): void {
  // pdf-lib fills a rectangle with black when it is given no colour at all, so this has to stop
  // first.
  if (!colour && !border) return;
  const paint = {
    ...(colour && { color: colourOf(colour) }),
    ...(border && { borderColor: colourOf(border), borderWidth: 1 }),
  };
  // pdf-lib wants the lower left corner: on a page 792 high, a box at 40 with a height of 100
  // starts at 652.
  page.drawRectangle({ ...box, y: page.getHeight() - box.y - box.height, ...paint });
}

/** Lays a piece out within some padding, on a colour. */
function padded(width: number, padding: number, colour: string | undefined, layOut: (room: number) => Piece): Piece {
  const inner = layOut(width - 2 * padding);
  const height = inner.height + 2 * padding;
  return {
    height,
    draw(page, x, y) {
      fill(page, { x, y, width, height }, colour);
      inner.draw(page, x + padding, y + padding);
    },
  };
}

interface Style {
  font: PDFFont;
  size: number;
  colour?: string;
  align?: string;
}

function paragraph(text: string, room: number, { font, size, colour, align = "left" }: Style): Piece {
  const lineOf = (line: string): Piece => ({
    height: size * LEADING,
    draw(page, x, y) {
      const shift = (room - font.widthOfTextAtSize(line, size)) * (SHARE_BEFORE[align] ?? 0);
      // The baseline lies one font size below the line's top, so the extra 0.3 of the leading
      // falls underneath.
      page.drawText(line, { x: x + shift, y: page.getHeight() - y - size, font, size, color: colourOf(colour) });
    },
  });
  return stack(...linesOf(text.replaceAll(/\s+/g, " ").trim(), font, size, room).map(lineOf));
}

/** As large as fits the given sizes. */
function fitted(
  picture: Picture,
  room: number,
  form: Partial<Box> & { align?: string; link?: string; alt?: string },
): Piece {
  // The tightest of the three limits wins and the ratio is kept: in a room of 400, a picture twice
  // as wide as high with a stated height of 28 becomes 56 by 28.
  const width = Math.min(room, form.width ?? room, (form.height ?? Infinity) * picture.ratio);
  const height = width / picture.ratio;
  // A stated height is reserved in full even where the room makes the picture lower. With a room
  // of 60, a ratio of 3 and a height of 40, the picture is 20 high but the piece still takes 40.
  return {
    height: form.height ?? height,
    draw(page, x, y) {
      const box = { x: x + (room - width) * (SHARE_BEFORE[form.align ?? "center"] ?? 0), y, width, height };
      picture.draw(page, box, 1);
      addLink(page, box, form.link, form.alt);
    },
  };
}

const ENTITIES: Record<string, string | undefined> = { amp: "&", lt: "<", gt: ">", quot: '"', "#39": "'" };
/**
 * Tags are stripped before entities are decoded, so an escaped angle bracket stays in the text. An
 * entity outside the table becomes a space. A closing tag at the end leaves an empty last part, so
 * two p elements give three entries.
 */
const paragraphsOf = (html: string) =>
  html
    .replaceAll(/<li[^>]*>(<p[^>]*>)?/g, "• ")
    .split(/<\/(?:p|li|h\d|div)>|<br ?\/?>/)
    .map((part) =>
      part.replaceAll(/<[^>]*>/g, "").replaceAll(/&([#\w]+);/g, (_, name: string) => ENTITIES[name] ?? " "),
    );

/** What a ticket type adds to its tickets. */
export const ticketTextOf = (world: World, { typeId }: Item): string[] =>
  paragraphsOf(ticketTypes(world).find(typeId)?.ticketText ?? "").filter((text) => text.trim());

/** Embeds what a design needs once, and gives the function that adds one ticket's pages. */
export async function prepareDesign(world: World, pdf: PDFDocument, event: EventRow, design: Design, tickets: Item[]) {
  const {
    pageSize,
    fontFamily,
    headingFontFamily,
    backgroundColor,
    textColor = "#14131f",
    mutedColor = "#5f5e6b",
  } = design.settings ?? {};
  const [pageWidth, pageHeight] = pageSize === "LETTER" ? [612, 792] : [595.28, 841.89];
  const width = pageWidth - 2 * MARGIN;
  const placeOf = (ticket: Item) => venueOf(world, event, ticket).displayName ?? "";
  const ofTypes = tickets.map((ticket) => [typeNameOf(world, ticket), ...ticketTextOf(world, ticket)]);
  // Japanese may stand in any text of the design or of its ticket types, so both are searched
  // whole, as JSON.
  const japanese = JSON.stringify([design, ofTypes]).match(JAPANESE) ?? [];
  const ofTickets = tickets.flatMap((ticket) => [nameOf(ticket.holder), placeOf(ticket)]);
  const names = [event.displayName, ...ofTickets, ...japanese].join("");
  // A name spelt right counts for more than the design's font.
  async function fontsOf(key?: string) {
    const fonts = (await loadFont(world, pdf, event.ownerId, key)) as [PDFFont, PDFFont];
    // If printable changes anything, the font can't show all of the names, and both cuts give way
    // to the full font.
    return printable(names, fonts[0]) === names ? fonts : embedFullFont(pdf, names);
  }
  const [plain, bold] = await fontsOf(fontFamily);
  const [, headingFont] = await fontsOf(headingFontFamily);
  const small = { font: plain, size: 8, colour: mutedColor };

  // Kept by the resolved address, so a logo used as brand:logo and by its own address is embedded
  // once, however many tickets are drawn.
  const pictures = new Map<string, Picture>();
  async function pictureAt(src = "") {
    const address = src === "brand:logo" ? brandKitOf(world, event.ownerId).logoUrl : src;
    if (address && !pictures.has(address)) pictures.set(address, await loadPicture(world, pdf, address));
    return pictures.get(address ?? "");
  }

  // The keys are the names a design can write between double braces; pieceOf puts the values in.
  const factsOf = (ticket: Item): Record<string, string> => ({
    first_name: ticket.holder.firstName,
    last_name: ticket.holder.lastName,
    event_name: event.displayName,
    event_date: printedStartOf(world, event, ticket),
    venue: placeOf(ticket),
    ticket_type: [typeNameOf(world, ticket), ticket.seatName].filter(Boolean).join(" · "),
    order_number: ticket.orderId || "000000",
  });

  async function ticketCard(data: Extract<Block, { type: "ticket" }>["data"], ticket: Item): Promise<Piece> {
    const facts = factsOf(ticket);
    const [stubWidth, padding] = [160, 18];
    // Only an explicit false hides a part, so a block with empty data shows them all.
    const shows = (name: keyof typeof data) => data[name] !== false;
    const logo = await pictureAt(data.stubImage);
    const code: Piece = {
      height: 124,
      // The code fills the stub's room: 160 less 18 of padding on both sides is 124. Its position
      // is that of its lower edge, counted from the bottom of the page.
      draw: (page, x, y) => drawQrCode(page, ticket.id, x, pageHeight - y - 124, 124),
    };
    const stub = padded(stubWidth, padding, undefined, (room) =>
      stack(
        code,
        shows("showTicketId") &&
          stack(space(6), paragraph(ticket.id, room, { ...small, colour: textColor, align: "center" })),
        logo && stack(space(8), fitted(logo, room, { height: 28 })),
      ),
    );
    const body = padded(width - stubWidth, padding, undefined, (room) => {
      // An empty value comes back as an empty string, which stack drops, so no label is printed
      // without its value.
      const fact = (label: string, value = "") =>
        value &&
        stack(
          space(7),
          paragraph(label, room, small),
          paragraph(value, room, { font: bold, size: 11, colour: textColor }),
        );
      return stack(
        shows("showEventName") &&
          paragraph(event.displayName, room, { font: headingFont, size: 18, colour: textColor }),
        shows("showDate") && fact("DATE", facts.event_date),
        shows("showVenue") && fact("VENUE", facts.venue),
        shows("showHolder") && fact("NAME", nameOf(ticket.holder)),
        shows("showTicketType") && fact("TICKET", facts.ticket_type),
        ...ticketTextOf(world, ticket).map((text) =>
          stack(space(7), paragraph(text, room, { font: plain, size: 9, colour: textColor })),
        ),
      );
    });
    const height = Math.max(stub.height, body.height);
    const isLeft = data.codePosition === "left";
    const card: Piece = {
      height,
      draw(page, x, y) {
        const stubX = isLeft ? x : x + width - stubWidth;
        // Painted from back to front. The border comes after the stub's colour, which would
        // otherwise cover it on that side.
        fill(page, { x, y, width, height }, data.cardColor ?? "#ffffff");
        fill(page, { x: stubX, y, width: stubWidth, height }, data.stubColor ?? "#f4f4f6");
        fill(page, { x, y, width, height }, undefined, data.borderColor ?? "#d9d9e0");
        body.draw(page, isLeft ? x + stubWidth : x, y);
        // The stub is centred in the card: at 180 high in a card of 240 it starts 30 lower, while
        // the body stays at the top.
        stub.draw(page, stubX, y + (height - stub.height) / 2);
      },
    };
    // indexOf compares by identity, so the ticket must be the very object the order holds; a copy
    // would be numbered 0. A ticket without an order counts as 1 of 1.
    const all = findOrder(world, ticket.orderId)?.tickets ?? [ticket];
    const orderLine = `Order ${facts.order_number} · Ticket ${all.indexOf(ticket) + 1} of ${all.length}`;
    return stack(shows("showOrderLine") && stack(paragraph(orderLine, width, small), space(4)), card);
  }

  async function sponsorRows(data: Extract<Block, { type: "sponsors" }>["data"], ticket: Item): Promise<Piece> {
    const ofEvent = sponsorsOfTicketType(world, ticket.typeId).map((row) => ({
      src: row.logo_url,
      name: row.sponsor_name,
      linkUrl: row.website_url,
    }));
    const logos = [];
    for (const logo of data.source === "custom" ? (data.logos ?? []) : ofEvent)
      logos.push({ ...logo, picture: await pictureAt(logo.src) });
    // A height of 0 makes the page loop pass over the block, its title included.
    if (!logos.length) return space(0);
    const perRow = Math.max(1, Math.round(data.perRow ?? 4));
    // The GAP taken off is the padding of the frame below, half on each side. On A4, four in a row
    // get about 125.3 points each.
    const cellWidth = (width - GAP) / perRow;
    // A sponsor without a picture is named even if names are turned off, or its cell would be
    // blank.
    const cells = logos.map(({ picture, name, linkUrl: link }) =>
      padded(cellWidth, 6, undefined, (room) =>
        stack(
          picture && fitted(picture, room, { height: 40, link, alt: name }),
          (data.showNames || !picture) && stack(space(3), paragraph(name, room, { ...small, align: "center" })),
        ),
      ),
    );
    const rows = Array.from({ length: Math.ceil(cells.length / perRow) }, (_, at): Piece => {
      const row = cells.slice(at * perRow, (at + 1) * perRow);
      return {
        height: Math.max(...row.map(({ height }) => height)),
        // A short last row is centred: a single cell in rows of four begins 1.5 cells in.
        draw: (page, x, y) =>
          row.forEach((cell, place) => cell.draw(page, x + (place + (perRow - row.length) / 2) * cellWidth, y)),
      };
    });
    return padded(width, GAP / 2, data.backgroundColor, (room) =>
      stack(paragraph(data.title ?? "", room, { ...small, size: 10, align: "center" }), ...rows),
    );
  }

  async function pieceOf({ type, data }: Block, ticket: Item): Promise<Piece | undefined> {
    const facts = new Map(Object.entries(factsOf(ticket)));
    // A name that isn't among the facts keeps its braces. Because the replacement is a function, a
    // dollar sign in a value is printed as it stands.
    const words = (text = "", room: number, style: Style) =>
      paragraph(
        text.replaceAll(/\{\{\s*(\w+)\s*\}\}/g, (tag, name: string) => facts.get(name) ?? tag),
        room,
        { ...style, colour: style.colour || textColor },
      );
    switch (type) {
      case "ticket":
        return ticketCard(data, ticket);
      case "sponsors":
        return sponsorRows(data, ticket);
      case "header": {
        const { logo = "brand:logo", logoHeight = 14, layout: align = "left", textColor: colour } = data;
        const picture = await pictureAt(logo);
        return padded(width, data.backgroundColor ? 20 : 0, data.backgroundColor, (room) =>
          stack(
            picture && stack(fitted(picture, room, { height: logoHeight * MM, align }), space(6)),
            words(data.title, room, { font: headingFont, size: 22, colour, align }),
            words(data.subtitle, room, { font: plain, size: 11, colour, align }),
          ),
        );
      }
      case "heading":
        return words(data.text, width, {
          font: headingFont,
          size: data.size ?? 18,
          colour: data.color,
          align: data.align,
        });
      case "text": {
        const style = { font: plain, size: data.size ?? 10, colour: data.color, align: data.align };
        // The HTML is taken apart before the placeholders are filled, so angle brackets in a
        // holder's name are printed and not stripped as a tag.
        return stack(...paragraphsOf(data.html ?? "").map((text) => stack(words(text, width, style), space(3))));
      }
      case "image": {
        const picture = await pictureAt(data.src);
        return (
          picture &&
          fitted(picture, width, {
            width: (width * (data.width ?? 100)) / 100,
            align: data.align,
            link: data.linkUrl,
            alt: data.alt,
          })
        );
      }
      case "line": {
        const { thickness = 1, style, color } = data;
        const pen = { thickness, color: colourOf(color, "#d9d9e0"), dashArray: style === "dashed" ? [4, 4] : [] };
        const draw: Piece["draw"] = (page, x, y) =>
          page.drawLine({ start: { x, y: pageHeight - y }, end: { x: x + width, y: pageHeight - y }, ...pen });
        return { height: thickness, draw };
      }
      case "space":
        return space((data.height ?? 8) * MM);
    }
  }

  async function drawLayers(page: PDFPage, position: string) {
    for (const layer of design.layers ?? []) {
      const picture = layer.position === position ? await pictureAt(layer.src) : undefined;
      const box = { x: layer.x * MM, y: layer.y * MM, width: layer.width * MM };
      // For a layer of the other position the optional call skips its arguments too, so no ratio
      // is read from undefined. Opacity is stored in percent.
      picture?.draw(page, { ...box, height: box.width / picture.ratio }, layer.opacity / 100);
    }
  }

  function addPage(): PDFPage {
    const page = pdf.addPage([pageWidth, pageHeight]);
    fill(page, { x: 0, y: 0, width: pageWidth, height: pageHeight }, backgroundColor);
    return page;
  }

  return async (ticket: Item): Promise<void> => {
    const first = addPage();
    await drawLayers(first, "behind");
    let [page, y] = [first, MARGIN];
    for (const block of design.blocks) {
      const piece = await pieceOf(block, ticket);
      // An image without an address has no piece, and an empty stack has no height; neither may
      // add a GAP.
      if (!piece?.height) continue;
      // A piece already at the top stays there even if it is too tall, since another page wouldn't
      // help. On A4, the second of two spaces of 150 mm would end at 40 + 425.2 + 14 + 425.2 =
      // 904.4, beyond 801.9, so it moves on.
      if (y > MARGIN && y + piece.height > pageHeight - MARGIN) [page, y] = [addPage(), MARGIN];
      piece.draw(page, MARGIN, y);
      y += piece.height + GAP;
    }
    // Front layers have to wait until the blocks are drawn, and like those behind they go on the
    // first page alone. The closing line goes on the last page, inside its bottom margin.
    await drawLayers(first, "front");
    paragraph("Tickets by Kestrune", width, { ...small, size: 7, align: "center" }).draw(page, MARGIN, pageHeight - 26);
  };
}
