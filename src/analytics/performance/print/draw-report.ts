// The report as an A4 document. Lengths are millimetres.
import { jsPDF } from "jspdf";
import { autoTable, type CellHookData } from "jspdf-autotable";
import type { ReportBody, ReportStatistic, ReportTable, ReportWriter } from "./report";

/** The fonts are embedded, since a PDF's own know only Western letters and few currency signs. */
export type ReportAssets = Record<"normal" | "bold" | "logo", Uint8Array>;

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
const FONT = "Report";
const [W, H] = [210, 297];
const MARGIN = { left: 14, right: 14, top: 31, bottom: 26 };
const BODY_WIDTH = W - MARGIN.left - MARGIN.right;
const LOGO_RATIO = 596 / 112;
const QUANTITY_COLUMN = 1;

const pen = (doc: jsPDF, size: number, color: string, style: "normal" | "bold" = "normal") =>
  doc.setFont(FONT, style).setFontSize(size).setTextColor(color);

function decorateReportPage(doc: jsPDF, sheet: ReportSheet, logo: Uint8Array): void {
  doc.addImage(logo, "PNG", 8, 10, 7.5 * LOGO_RATIO, 7.5, "logo");
  pen(doc, 12, INK, "bold").text(sheet.label("performanceReport"), W - 8, 10, { align: "right" });
  pen(doc, 8, SOFT).text("GENERATED ON", W - 8, 15, { align: "right" });
  pen(doc, 8, INK, "bold").text(sheet.generatedOn, W - 8, 19, { align: "right" });
  doc
    .setDrawColor(LINE)
    .setLineWidth(0.2)
    .roundedRect(8, 25, W - 16, H - 45, 3, 3, "S");
  doc.setFillColor(ACCENT_SOFT).rect(0, H - 15, W, 15, "F");
  pen(doc, 8, ACCENT).text(sheet.siteAddress, 8, H - 9, { baseline: "top" });
  // The mark is the logo without its word.
  doc
    .saveGraphicsState()
    .rect(W - 19.6, H - 13, 12.6, 8, null)
    .clip()
    .discardPath();
  doc.addImage(logo, "PNG", W - 19.6, H - 13, 8 * LOGO_RATIO, 8, "logo").restoreGraphicsState();
}

function alignReportCell({ cell, column, row, section, table }: CellHookData): void {
  const isFirst = column.index === 0;
  cell.styles.halign = isFirst ? "left" : column.index === QUANTITY_COLUMN ? "center" : "right";
  if (section === "body" && row.index === table.body.length - 1)
    Object.assign(cell.styles, { fontStyle: "bold", fontSize: isFirst ? 12 : 9, lineWidth: { top: 0.3 } });
}

/** These give the height at which the next thing starts. */
function drawHeading(doc: jsPDF, title: string, y: number): number {
  const fits = y < H - MARGIN.bottom - 32;
  if (!fits) doc.addPage();
  const top = fits ? y : MARGIN.top;
  pen(doc, 10, ACCENT, "bold").text(title, MARGIN.left, top + 4);
  return top + 7;
}

function drawStatistics(doc: jsPDF, statistics: ReportStatistic[], y: number): number {
  const [across, gap, height] = [3, 3, 27];
  const width = (BODY_WIDTH - (across - 1) * gap) / across;
  for (const [place, { label, value, note = "" }] of statistics.entries()) {
    const left = MARGIN.left + (place % across) * (width + gap);
    const top = y + Math.floor(place / across) * (height + gap);
    doc.setFillColor(CANVAS).roundedRect(left, top, width, height, 2, 2, "F");
    pen(doc, 8, SOFT).text(label, left + 4, top + 6);
    pen(doc, 14, INK, "bold").text(value, left + 4, top + 13.5);
    pen(doc, 7, SOFT).text(note, left + 4, top + 19, { maxWidth: width - 8 });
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
      font: FONT,
      fontSize: 9,
      textColor: INK,
      lineColor: LINE,
      valign: "middle",
      cellPadding: { horizontal: 4, vertical: 2 },
    },
    headStyles: { fillColor: CANVAS, textColor: SOFT, fontSize: 8 },
    didParseCell: alignReportCell,
    didDrawPage: ({ cursor }) => void (end = cursor?.y ?? end),
  });
  return end + 6;
}

export function drawReport(sheet: ReportSheet, assets: ReportAssets): jsPDF {
  const doc = new jsPDF({ format: [W, H], compress: true, putOnlyUsedFonts: true });
  for (const style of ["normal", "bold"] as const) {
    doc.addFileToVFS(style, Array.from(assets[style], (byte) => String.fromCharCode(byte)).join(""));
    doc.addFont(style, FONT, style, undefined, "Identity-H");
  }
  doc.setDocumentProperties({ title: sheet.eventName });

  pen(doc, 8, SOFT).text(sheet.label("ticketSalesReport"), MARGIN.left, MARGIN.top + 3);
  const name: string[] = pen(doc, 18, INK, "bold").splitTextToSize(sheet.eventName, BODY_WIDTH);
  doc.text(name, MARGIN.left, MARGIN.top + 11);
  let y = MARGIN.top + 10 + name.length * 7.3;
  pen(doc, 9, SOFT).text(sheet.eventFacts, MARGIN.left, y, { maxWidth: BODY_WIDTH });

  y = drawStatistics(doc, sheet.statistics, drawHeading(doc, sheet.label("eventStatistics"), y + 7));
  for (const table of sheet.tables) y = drawTable(doc, table, drawHeading(doc, table.title, y));
  for (let page = 1; page <= doc.getNumberOfPages(); page++) decorateReportPage(doc.setPage(page), sheet, assets.logo);
  return doc;
}
