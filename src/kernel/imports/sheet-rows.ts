// What a spreadsheet holds, as rows of trimmed texts without the empty ones: an import finds its columns itself.
import { csvCells } from "./csv-cells";
import { decodeText } from "./recipient-file";

const tidy = (rows: string[][]): string[][] =>
  rows.map((cells) => cells.map((cell) => cell.trim())).filter((cells) => cells.some(Boolean));

/** A text between commas, semicolons or tabs, whichever splits its first line into the most parts. */
export function parseCsvRows(text: string): string[][] {
  const lines = text.replace(/^\uFEFF/, "").replaceAll(/\r\n?/g, "\n");
  const [first = ""] = lines.split("\n", 1);
  const delimiter = [",", ";", "\t"].reduce((best, each) =>
    first.split(each).length > first.split(best).length ? each : best,
  );
  return tidy(csvCells(lines, delimiter));
}

const SHEET = /^xl\/worksheets\/sheet(\d+)\.xml$/;
const STRINGS = "xl/sharedStrings.xml";

const elements = (parent: Document | Element, name: string) => [...parent.querySelectorAll(name)];

/** A cell's text may be in several runs, and have reading aids that are no part of it. */
const textIn = (element: Element): string =>
  elements(element, "t")
    .filter((run) => run.parentElement?.localName !== "rPh")
    .map((run) => run.textContent)
    .join("");

/** From 0: "A1" is in the first column, "AB7" in the 28th. */
const columnOf = (reference: string): number =>
  [...reference.replaceAll(/[^A-Z]/g, "")].reduce((column, letter) => column * 26 + letter.charCodeAt(0) - 64, 0) - 1;

/** The first worksheet of a workbook. */
export async function readXlsxRows(file: Blob | ArrayBuffer): Promise<string[][]> {
  const { unzipSync, strFromU8 } = await import("fflate");
  const bytes = new Uint8Array(file instanceof Blob ? await file.arrayBuffer() : file);
  const entries = unzipSync(bytes, { filter: ({ name }) => name === STRINGS || SHEET.test(name) });
  const read = (name: string) =>
    new DOMParser().parseFromString(strFromU8(entries[name] ?? new Uint8Array()), "application/xml");
  const numberOf = (name: string) => Number(SHEET.exec(name)?.[1]);
  const [sheet] = Object.keys(entries)
    .filter((name) => SHEET.test(name))
    .toSorted((one, other) => numberOf(one) - numberOf(other));
  if (!sheet) return [];

  const shared = entries[STRINGS] ? elements(read(STRINGS), "si").map(textIn) : [];
  function valueOf(cell: Element): string {
    const type = cell.getAttribute("t");
    if (type === "inlineStr") return textIn(cell);
    const value = elements(cell, "v")[0]?.textContent ?? "";
    return type === "s" ? (shared[Number(value)] ?? "") : value;
  }
  const rows = elements(read(sheet), "row").map((row) => {
    const cells: string[] = [];
    for (const cell of elements(row, "c")) {
      const reference = cell.getAttribute("r");
      cells[reference ? columnOf(reference) : cells.length] = valueOf(cell);
    }
    return Array.from(cells, (cell) => cell ?? "");
  });
  return tidy(rows);
}

/** Of a CSV file or a workbook. */
export const readSheetRows = async (file: File): Promise<string[][]> =>
  /\.xlsx$/i.test(file.name) ? readXlsxRows(file) : parseCsvRows(decodeText(await file.arrayBuffer()));
