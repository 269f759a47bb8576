import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import { csvCells } from "@/kernel/imports/csv-cells";
import { CSV_COLUMNS, type CsvColumn } from "./csv-columns";

type Values = Record<string, unknown>;

export interface CsvRow {
  /** In the spreadsheet, whose first line has the headings. */
  line: number;
  /** The whole record, if it is a new one. */
  entry: Values;
  /** What the file says of it: of a record that is there already, nothing else changes. */
  given: Values;
  /** The headings of cells that make no sense, and count as not given. */
  unread: string[];
}

export interface CsvFile {
  rows: CsvRow[];
  /** The lines that name no record. */
  unnamed: number[];
}

/** "1,250.5" as 1250.5; of other texts the number at their start. */
function readFigure(cell: string): number {
  const hundredths = parseAmountToMinor(cell, "GBP");
  return hundredths === null ? Number.parseFloat(cell) : hundredths / 100;
}

const readMinor = (cell: string, currency: string): number =>
  parseAmountToMinor(cell, currency) ?? decimalToMinor(readFigure(cell), currency) ?? Number.NaN;

function isDay(text: string): boolean {
  const moment = new Date(`${text}T00:00Z`);
  return !Number.isNaN(+moment) && moment.toISOString().startsWith(text);
}

/** Spreadsheets write days as their country does. */
function readDay(cell: string): string | undefined {
  const [, first = "", second = "", year = ""] = /^(\d\d?)[/.](\d\d?)[/.](\d{4}|\d\d)$/.exec(cell) ?? [];
  const [dayFirst, monthFirst] = [
    [second, first],
    [first, second],
  ].map((parts) => [year.padStart(4, "20"), ...parts.map((part) => part.padStart(2, "0"))].join("-")) as [
    string,
    string,
  ];
  const isMonthFirst = new Intl.DateTimeFormat().formatToParts(0)[0]?.type === "month";
  const readings = isMonthFirst ? [monthFirst, dayFirst] : [dayFirst, monthFirst];
  return [cell.slice(0, 10), ...readings].find(isDay);
}

const plain = (words: string) => words.toLowerCase().replaceAll(/[^\p{L}\d]+/gu, "_");

/** Nothing for what makes no sense. */
function readCell({ as, fallback, labels = {} }: CsvColumn, cell: string, currency: string): unknown {
  const positive = (figure: number) => (Number.isNaN(figure) ? undefined : figure > 0 ? figure : fallback);
  switch (as) {
    case "name":
    case "text":
    case "written":
      return cell;
    case "day":
      return readDay(cell);
    case "id":
      return /^\d+/.exec(cell)?.[0];
    case "count":
      return positive(Math.floor(readFigure(cell)));
    case "figure":
      return positive(readFigure(cell));
    case "flag":
      return /^(yes|y|true|1|x|✓)$/i.test(cell);
    case "choice":
      return Object.keys(labels).find((value) => [value, plain(labels[value]!)].includes(plain(cell)));
    case "minor":
      return positive(readMinor(cell, currency));
    case "major":
      return positive(Number(minorToDecimal(readMinor(cell, currency), currency)));
  }
}

const read =
  (list: string) =>
  (text: string): CsvFile => {
    const columns = CSV_COLUMNS[list]!;
    const [required] = columns as [CsvColumn];
    const linesBy = (delimiter: string) => csvCells(text, delimiter);
    const delimiter = [",", ";", "\t"].find((mark) => linesBy(mark)[0]?.includes(required.heading));
    const [headings = [], ...lines] = linesBy(delimiter ?? ",");
    const file: CsvFile = { rows: [], unnamed: [] };
    for (const [index, cells] of lines.entries()) {
      // Our own files mark as text what a spreadsheet would take for a formula.
      const cellOf = (heading = "") => (cells[headings.indexOf(heading)] ?? "").trim().replace(/^'(?=[=+\-@])/, "");
      const line = index + 2;
      const given: Values = {};
      const unread: string[] = [];
      for (const column of columns.filter(({ heading }) => headings.includes(heading))) {
        const cell = cellOf(column.heading);
        const empty = column.as === "choice" ? undefined : column.fallback;
        const value = cell ? readCell(column, cell, cellOf(column.currency) || "GBP") : empty;
        if (value !== undefined) given[column.field] = value;
        else if (cell) unread.push(column.heading);
      }
      const entry = { ...Object.fromEntries(columns.map(({ field, fallback }) => [field, fallback])), ...given };
      if (entry[required.field]) file.rows.push({ line, entry, given, unread });
      else if (cells.some((cell) => cell.trim())) file.unnamed.push(line);
    }
    return file;
  };

export const parseVolunteersCsv = read("volunteers");
const parsePressCsv = read("press_accreditations");
const parseAccessibilityProvisionsCsv = read("accessibility_provisions");
const parseSponsorsCsv = read("sponsors");
export const parseCrewCsv = read("crew");
const parseArtistsCsv = read("talent_bookings");
const parsePassesCsv = read("passes");

/** By the paths of their collections. */
export const CSV_READERS: Record<string, (text: string) => CsvFile> = {
  volunteers: parseVolunteersCsv,
  "press-accreditations": parsePressCsv,
  "accessibility-provisions": parseAccessibilityProvisionsCsv,
  sponsors: parseSponsorsCsv,
  crew: parseCrewCsv,
  passes: parsePassesCsv,
  "talent-bookings": parseArtistsCsv,
};
