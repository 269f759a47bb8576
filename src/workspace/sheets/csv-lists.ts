import { minorToDecimal } from "@/kernel/format/minor-units";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import { csvCells, figureLanguageOf } from "@/kernel/imports/csv-cells";
import { readFigure } from "@/kit/values/typed-figure";
import { CSV_COLUMNS, type CsvColumn } from "../csv-columns";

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

function isDay(text: string): boolean {
  const moment = new Date(`${text}T00:00Z`);
  return !Number.isNaN(+moment) && moment.toISOString().startsWith(text);
}

/** Spreadsheets write days as their country does. */
function readDay(cell: string, language?: string): string | undefined {
  const [, first = "", second = "", year = ""] = /^(\d\d?)[/.](\d\d?)[/.](\d{4}|\d\d)$/.exec(cell) ?? [];
  const [dayFirst, monthFirst] = [
    [second, first],
    [first, second],
  ].map((parts) => [year.padStart(4, "20"), ...parts.map((part) => part.padStart(2, "0"))].join("-")) as [
    string,
    string,
  ];
  const isMonthFirst = new Intl.DateTimeFormat(language).formatToParts(0)[0]?.type === "month";
  const readings = isMonthFirst ? [monthFirst, dayFirst] : [dayFirst, monthFirst];
  return [cell.slice(0, 10), ...readings].find(isDay);
}

const plain = (words: string) => words.toLowerCase().replaceAll(/[^\p{L}\d]+/gu, "_");

interface Spelling {
  /** The user's. */
  language?: string;
  /** The file's own, where it shows. */
  figures?: string;
  currency: string;
}

/** Nothing for what makes no sense. */
function readCell(column: CsvColumn, cell: string, { language, figures, currency }: Spelling): unknown {
  const { as, fallback, labels = {} } = column;
  function positive(figure: string | number | null) {
    if (figure === null || Number(figure) < 0) return undefined;
    return Number(figure) || fallback;
  }
  const minor = () => parseAmountToMinor(cell, currency, figures);
  switch (as) {
    case "name":
    case "text":
    case "written":
      return cell;
    case "day":
      return readDay(cell, language);
    case "id":
      return /^\d+/.exec(cell)?.[0];
    case "count":
      return positive(readFigure(cell, figures));
    case "figure":
      return positive(readFigure(cell, figures, 2));
    case "flag":
      return /^(yes|y|true|1|x|✓)$/i.test(cell);
    case "choice":
      return Object.keys(labels).find((value) => [value, plain(labels[value]!)].includes(plain(cell)));
    case "minor":
      return positive(minor());
    case "major": {
      const amount = minor();
      return positive(amount && minorToDecimal(amount, currency));
    }
  }
}

const read =
  (list: string) =>
  (text: string, language?: string): CsvFile => {
    const columns = CSV_COLUMNS[list]!;
    const [required] = columns as [CsvColumn];
    const linesBy = (delimiter: string) => csvCells(text, delimiter);
    const delimiter = [",", ";", "\t"].find((mark) => linesBy(mark)[0]?.includes(required.heading)) ?? ",";
    const [headings = [], ...lines] = linesBy(delimiter);
    const figures = figureLanguageOf(delimiter) ?? language;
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
        const spelling = { language, figures, currency: cellOf(column.currency) || "GBP" };
        const value = cell ? readCell(column, cell, spelling) : empty;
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
export const CSV_READERS: Record<string, (text: string, language?: string) => CsvFile> = {
  volunteers: parseVolunteersCsv,
  "press-accreditations": parsePressCsv,
  "accessibility-provisions": parseAccessibilityProvisionsCsv,
  sponsors: parseSponsorsCsv,
  crew: parseCrewCsv,
  passes: parsePassesCsv,
  "talent-bookings": parseArtistsCsv,
};
