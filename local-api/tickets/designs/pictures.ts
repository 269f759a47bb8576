/*
 * Loads stored pictures and draws them on PDF pages, with helpers for colours and links.
 * loadPicture tells the format by the first byte and gives a Picture, whose ratio lets the caller
 * work out a box before drawing. PNG and JPEG are embedded as images, and anything else is read as
 * SVG and redrawn with pdf-lib's own shapes. Boxes count from the page's top, so each drawing step
 * converts to pdf-lib's upward axis.
 */
import { PDFHexString, PDFString, rgb, StandardFonts, type PDFDocument, type PDFPage } from "pdf-lib";
import { storedBytesAt } from "../../kernel/uploads.ts";
import { printable } from "../../orders/pdf-marks.ts";
import type { World } from "../../world.ts";

/** In points, from the page's top left corner. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Picture {
  /** Its width over its height. */
  ratio: number;
  draw: (page: PDFPage, box: Box, opacity: number) => void;
}

export function colourOf(text: string | undefined, otherwise = "#000000") {
  const [, digits] = /^#((?:[\da-f]{3}){1,2})$/i.exec(text ?? "") ?? [];
  // A text that isn't three or six hex digits after a hash, such as red, gives the other colour.
  // If that can't be read either, the next call ends at black.
  if (!digits) return colourOf(otherwise);
  const [red = 0, green = 0, blue = 0] = Buffer.from(
    digits.length === 3 ? digits.replaceAll(/./g, "$&$&") : digits,
    "hex",
  );
  return rgb(red / 255, green / 255, blue / 255);
}

/** Enough for a plain logo: filled rectangles, circles, paths and texts, without groups or styles. */
function drawingOf(pdf: PDFDocument, svg: string): Picture {
  const elements = [...svg.matchAll(/<(\w+)([^<>]*)>([^<]*)/g)].map(([, tag, rest = "", words = ""]) => {
    const said = Object.fromEntries([...rest.matchAll(/([\w-]+)="([^"]*)"/g)].map((pair) => pair.slice(1)));
    return {
      tag,
      words,
      said: said as Record<string, string | undefined>,
      size: (name: string) => Number.parseFloat(said[name]) || 0,
    };
  });
  const root = elements.find(({ tag }) => tag === "svg");
  // Without a viewBox the drawing starts at 0, 0 and takes the root's width and height, or 100
  // where those give no number.
  const [left = 0, top = 0, width = root?.size("width") || 100, height = root?.size("height") || 100] =
    root?.said.viewBox
      ?.trim()
      .split(/[\s,]+/)
      .map(Number) ?? [];
  const font = pdf.embedStandardFont(StandardFonts.HelveticaBold);
  function draw(page: PDFPage, box: Box, opacity: number) {
    const scale = box.width / width;
    // The view's own corner is shifted out: with a viewBox starting at 10 and a scale of 2, the
    // origin moves 20 points left. drawSvgPath turns the vertical axis itself, so paths take this
    // origin as it is, while circles and texts go through at.
    const origin = { x: box.x - left * scale, y: page.getHeight() - box.y + top * scale };
    const at = (x: number, y: number) => ({ x: origin.x + x * scale, y: origin.y - y * scale });
    for (const { tag, words, said, size } of elements.filter((element) => element.said.fill !== "none")) {
      const paint = { color: colourOf(said.fill), opacity };
      const path =
        tag === "rect" ? `M${size("x")} ${size("y")}h${size("width")}v${size("height")}h${-size("width")}z` : said.d;
      if (path) page.drawSvgPath(path, { ...origin, ...paint, scale });
      if (tag === "circle") page.drawCircle({ ...at(size("cx"), size("cy")), ...paint, size: size("r") * scale });
      if (tag !== "text") continue;
      const [text, points] = [printable(words, font), size("font-size") || 16];
      // Measured in the drawing's own units, because at applies the scale afterwards.
      const shift = said["text-anchor"] === "middle" ? font.widthOfTextAtSize(text, points) / 2 : 0;
      page.drawText(text, { ...at(size("x") - shift, size("y")), ...paint, font, size: points * scale });
    }
  }
  return { ratio: width / height, draw };
}

const PLACEHOLDER = `<svg viewBox="0 0 90 60"><rect width="90" height="60" fill="#e8e8ec"/><circle cx="60" cy="20" r="6" fill="#b5b5bf"/><path d="M15 48l20-26 14 18 8-8 18 16z" fill="#b5b5bf"/></svg>`;

/** A picture of this machine's storage. One from elsewhere isn't fetched: a placeholder takes its place. */
export async function loadPicture(world: World, pdf: PDFDocument, address: string): Promise<Picture> {
  try {
    const bytes = await storedBytesAt(world, address);
    // A PNG file begins with the byte 0x89 and a JPEG with 0xff.
    if (bytes[0] !== 0x89 && bytes[0] !== 0xff) return drawingOf(pdf, new TextDecoder().decode(bytes));
    const image = await (bytes[0] === 0x89 ? pdf.embedPng(bytes) : pdf.embedJpg(bytes));
    return {
      ratio: image.width / image.height,
      draw: (page, box, opacity) =>
        page.drawImage(image, { ...box, y: page.getHeight() - box.y - box.height, opacity }),
    };
  } catch {
    return drawingOf(pdf, PLACEHOLDER);
  }
}

/** Only a web address becomes a link. */
export function addLink(page: PDFPage, { x, y, width, height }: Box, address = "", description = ""): void {
  if (!/^https?:\/\//i.test(address) || !URL.canParse(address)) return;
  const { context } = page.doc;
  // Backslashes and round brackets have a meaning inside a PDF string, and PDFString.of writes its
  // text as given, so they are escaped first.
  const escaped = new URL(address).href.replaceAll(/[\\()]/g, String.raw`\$&`);
  const top = page.getHeight() - y;
  const link = {
    Subtype: "Link",
    Rect: [x, top - height, x + width, top],
    Border: [0, 0, 0],
    Contents: PDFHexString.fromText(description),
    A: { S: "URI", URI: PDFString.of(escaped) },
  };
  page.node.addAnnot(context.register(context.obj(link)));
}
