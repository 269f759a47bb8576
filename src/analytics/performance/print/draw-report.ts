// The report as an A4 document. Lengths are millimetres.
import { jsPDF, type TextOptionsLight } from "jspdf";
import { autoTable, type CellHookData } from "jspdf-autotable";
import type { ReportBody, ReportStatistic, ReportTable, ReportWriter } from "./report";

type FontFiles = Record<"normal" | "bold", Uint8Array>;

export interface ReportAssets {
  /** Embedded, since a PDF's own fonts know only Western letters and few currency signs. */
  fonts: FontFiles;
  /** For texts with Japanese letters, and only for these: it lacks many signs and letters of the others. */
  japaneseFonts?: FontFiles;
  logo: Uint8Array;
}

export interface ReportSheet extends ReportBody {
  eventName: string;
  /** When and where the event is. */
  eventFacts: string;
  generatedOn: string;
  siteAddress: string;
  label: ReportWriter["label"];
}

const [INK, SOFT, LINE, CANVAS, ACCENT, ACCENT_SOFT] = [
  "#1d2026",
  "#555a65",
  "#cbc7bd",
  "#f6f5f2",
  "#2b50d6",
  "#e9eefd",
];

/**
 * Kana, Chinese characters, their punctuation and the full-width forms. Without the g flag, test
 * keeps no position between calls.
 */
const JAPANESE = /[\u3000-\u30ff\u3400-\u9fff\uff00-\uffef]/;
export const hasJapanese = (text: string): boolean => JAPANESE.test(text);
/**
 * One font serves a whole text: a single Japanese letter moves all of it to that font. The names
 * must match those that drawReport registers.
 */
const fontFor = (text: string) => (hasJapanese(text) ? "Japanese" : "Report");

const [W, H] = [210, 297];
/**
 * The page frame runs from 25 to 277 mm down and starts 8 mm from the sides, so these margins keep
 * the content 6 mm inside it all round.
 */
const MARGIN = { left: 14, right: 14, top: 31, bottom: 26 };
const BODY_WIDTH = W - MARGIN.left - MARGIN.right;
const LOGO_RATIO = 596 / 112;
const QUANTITY_COLUMN = 1;

type Look = [size: number, color: string, style?: "normal" | "bold"];

const pen = (doc: jsPDF, [size, color, style = "normal"]: Look, text: string) =>
  doc.setFont(fontFor(text), style).setFontSize(size).setTextColor(color);

const write = (doc: jsPDF, look: Look, text: string, x: number, y: number, options?: TextOptionsLight) =>
  pen(doc, look, text).text(text, x, y, options);

function decorateReportPage(doc: jsPDF, sheet: ReportSheet, logo: Uint8Array): void {
  // The alias lets both drawings of the logo share one embedded image. At 7.5 mm high it is about
  // 39.9 mm wide.
  doc.addImage(logo, "PNG", 8, 10, 7.5 * LOGO_RATIO, 7.5, "logo");
  write(doc, [12, INK, "bold"], sheet.label("performanceReport"), W - 8, 10, { align: "right" });
  write(doc, [8, SOFT], "GENERATED ON", W - 8, 15, { align: "right" });
  write(doc, [8, INK, "bold"], sheet.generatedOn, W - 8, 19, { align: "right" });
  doc
    .setDrawColor(LINE)
    .setLineWidth(0.2)
    .roundedRect(8, 25, W - 16, H - 45, 3, 3, "S");
  doc.setFillColor(ACCENT_SOFT).rect(0, H - 15, W, 15, "F");
  write(doc, [8, ACCENT], sheet.siteAddress, 8, H - 9, { baseline: "top" });
  // The mark is the logo without its word.
  doc
    .saveGraphicsState()
    .rect(W - 19.6, H - 13, 12.6, 8, null)
    .clip()
    .discardPath();
  // Drawn about 42.6 mm wide, but the clip lets only the left 12.6 mm show. Restoring the state
  // ends the clip for whatever is drawn next.
  doc.addImage(logo, "PNG", W - 19.6, H - 13, 8 * LOGO_RATIO, 8, "logo").restoreGraphicsState();
}

/**
 * autoTable calls this for each cell before it measures the columns, so the font and size set here
 * count in the widths.
 */
function alignReportCell({ cell, column, row, section, table }: CellHookData): void {
  const isFirst = column.index === 0;
  cell.styles.font = fontFor(cell.text.join());
  cell.styles.halign = isFirst ? "left" : column.index === QUANTITY_COLUMN ? "center" : "right";
  // The last body row holds the totals: of five rows, the one with index 4.
  if (section === "body" && row.index === table.body.length - 1)
    Object.assign(cell.styles, { fontStyle: "bold", fontSize: isFirst ? 12 : 9, lineWidth: { top: 0.3 } });
}

/** These give the height at which the next thing starts. */
function drawHeading(doc: jsPDF, title: string, y: number): number {
  // From 239 mm down a heading goes to a new page, so that it doesn't stand alone at the foot.
  const fits = y < H - MARGIN.bottom - 32;
  if (!fits) doc.addPage();
  const top = fits ? y : MARGIN.top;
  write(doc, [10, ACCENT, "bold"], title, MARGIN.left, top + 4);
  return top + 7;
}

function drawStatistics(doc: jsPDF, statistics: ReportStatistic[], y: number): number {
  const [across, gap, height] = [3, 3, 27];
  const width = (BODY_WIDTH - (across - 1) * gap) / across;
  for (const [place, { label, value, note = "" }] of statistics.entries()) {
    // Cards fill rows of three: place 4 is column 1 of row 1, so it lies 61.7 mm right of the
    // first card and 30 mm below it.
    const left = MARGIN.left + (place % across) * (width + gap);
    const top = y + Math.floor(place / across) * (height + gap);
    doc.setFillColor(CANVAS).roundedRect(left, top, width, height, 2, 2, "F");
    write(doc, [8, SOFT], label, left + 4, top + 6);
    write(doc, [14, INK, "bold"], value, left + 4, top + 13.5);
    write(doc, [7, SOFT], note, left + 4, top + 19, { maxWidth: width - 8 });
  }
  return y + Math.ceil(statistics.length / across) * (height + gap) + 4;
}

function drawTable(doc: jsPDF, { head, rows }: ReportTable, y: number): number {
  let end = y;
  autoTable(doc, {
    head: [head],
    body: rows,
    startY: y,
    margin: MARGIN,
    theme: "plain",
    rowPageBreak: "avoid",
    styles: {
      fontSize: 9,
      textColor: INK,
      lineColor: LINE,
      valign: "middle",
      cellPadding: { horizontal: 4, vertical: 2 },
    },
    headStyles: { fillColor: CANVAS, textColor: SOFT, fontSize: 8 },
    didParseCell: alignReportCell,
    // Called for each page the table reaches; the last call leaves its end on the final page,
    // where the next heading goes on.
    didDrawPage: ({ cursor }) => void (end = cursor?.y ?? end),
  });
  return end + 6;
}

export function drawReport(sheet: ReportSheet, assets: ReportAssets): jsPDF {
  const doc = new jsPDF({ format: [W, H], compress: true, putOnlyUsedFonts: true });
  for (const [font, files] of Object.entries({ Report: assets.fonts, Japanese: assets.japaneseFonts }))
    for (const [style, bytes] of Object.entries(files ?? {})) {
      // jsPDF takes the file as a string with one character per byte. Converting byte by byte
      // avoids a call with more arguments than the engine allows.
      doc.addFileToVFS(font + style, Array.from(bytes, (byte) => String.fromCharCode(byte)).join(""));
      doc.addFont(font + style, font, style, undefined, "Identity-H");
    }
  doc.setDocumentProperties({ title: sheet.eventName });

  write(doc, [8, SOFT], sheet.label("ticketSalesReport"), MARGIN.left, MARGIN.top + 3);
  // The pen comes first because splitTextToSize measures with the font and size in force.
  const name: string[] = pen(doc, [18, INK, "bold"], sheet.eventName).splitTextToSize(sheet.eventName, BODY_WIDTH);
  doc.text(name, MARGIN.left, MARGIN.top + 11);
  // A line at 18 points takes 7.3 mm, so one line puts the facts at 48.3 mm and two at 55.6.
  let y = MARGIN.top + 10 + name.length * 7.3;
  write(doc, [9, SOFT], sheet.eventFacts, MARGIN.left, y, { maxWidth: BODY_WIDTH });

  y = drawStatistics(doc, sheet.statistics, drawHeading(doc, sheet.label("eventStatistics"), y + 7));
  for (const table of sheet.tables) y = drawTable(doc, table, drawHeading(doc, table.title, y));
  // Last, because only now is the number of pages known, including those that autoTable added.
  for (let page = 1; page <= doc.getNumberOfPages(); page++) decorateReportPage(doc.setPage(page), sheet, assets.logo);
  return doc;
}
