import { minorToDecimal } from "@/kernel/format/minor-units";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import { csvCells, figureLanguageOf } from "@/kernel/imports/csv-cells";
import { readTypedDay } from "@/kit/date-picker/date-texts";
import { asDayText } from "@/kit/date-picker/date-values";
import { countryNamed, defaultCountry, isOneNumber, readTypedNumber, type Country } from "@/kit/phone/phone-numbers";
import { readFigure } from "@/kit/values/typed-figure";
import { CSV_COLUMNS, type CsvColumn } from "../csv-columns";
import { readSetTime } from "./set-time";

type Values = Record<string, unknown>;

export interface CsvRow {
  /** In the spreadsheet, whose first line has the headings. */
  line: number;
  /** As the file writes it. */
  name: string;
  /** The whole record, if it is a new one. */
  entry: Values;
  /** What the file says of it: of a record that is there already, nothing else changes. Empty cells are "". */
  given: Values;
  /** The headings of cells that make no sense, and count as not given. */
  unread: string[];
  /** In which its amounts were read, where it names none. */
  currency?: string;
}

export interface CsvFile {
  rows: CsvRow[];
  /** The lines that name no record. */
  unnamed: number[];
  /** The headings that the list doesn't know. */
  unknown: string[];
}

function dayOf(year: string, month: string, day: string): string | undefined {
  const text = [year.padStart(4, "20"), month.padStart(2, "0"), day.padStart(2, "0")].join("-");
  const moment = new Date(`${text}T00:00Z`);
  return !Number.isNaN(+moment) && moment.toISOString().startsWith(text) ? text : undefined;
}

// Spreadsheets may write a time after the day.
const YEAR_FIRST = /^(\d{4})([-/.])(\d\d?)\2(\d\d?)(?=$|[T ]\d)/;
const YEAR_LAST = /^(\d\d?)([-/.])(\d\d?)\2(\d{4}|\d\d)(?=$| \d)/;

function readDay(cell: string, isMonthFirst: boolean): string | undefined {
  const [, fullYear, , month = "", day = ""] = YEAR_FIRST.exec(cell) ?? [];
  if (fullYear) return dayOf(fullYear, month, day);
  const [, first = "", , second = "", year = ""] = YEAR_LAST.exec(cell) ?? [];
  const [dayFirst, monthFirst] = [dayOf(year, second, first), dayOf(year, first, second)];
  return isMonthFirst ? (monthFirst ?? dayFirst) : (dayFirst ?? monthFirst);
}

/** "9 Jan 2027", "January 9, 2027", or "9-Jan-27", which spreadsheets make of them. */
function readDayWithMonth(cell: string, language = "en"): string | undefined {
  const text = cell.replace(/(?<=\p{L}[ .-]+)(?=\d\d$)/u, "20");
  const read = /^\D*\d\d?\D+\d{4}$/.test(text) && readTypedDay(text, language);
  return read ? asDayText(read.day) : undefined;
}

/**
 * Spreadsheets write days as their country does. Where none of these can only be read one way, it is the way in which
 * more of them are expected, as in a list that a colleague abroad has edited or written, or else the user's.
 */
function writesMonthFirst(cells: string[], language?: string, expected: ReadonlySet<unknown> = new Set()): boolean {
  const parts = cells.flatMap((cell) => [YEAR_LAST.exec(cell) ?? []]);
  const [isDayFirst, isMonthFirst] = [1, 3].map((at) => parts.some((part) => Number(part[at]) > 12));
  if (isDayFirst !== isMonthFirst) return !!isMonthFirst;
  const expectedAs = (monthFirst: boolean) => cells.filter((cell) => expected.has(readDay(cell, monthFirst))).length;
  const more = expectedAs(true) - expectedAs(false);
  if (more) return more > 0;
  // With dots, the day comes first everywhere.
  if (parts.some((part) => part[2] === ".")) return false;
  return new Intl.DateTimeFormat(language).formatToParts(0)[0]?.type === "month";
}

const CURRENCIES = new Set(Intl.supportedValuesOf("currency"));
const SIGNS: Record<string, string> = { "€": "EUR", "£": "GBP", "¥": "JPY" };

function readCurrency(cell: string): string | undefined {
  const code = SIGNS[cell.normalize("NFKC")] ?? cell.toUpperCase();
  return CURRENCIES.has(code) ? code : undefined;
}

/** In the international form, without which no text reaches it; other words stay as they are. */
function readPhone(cell: string, country: Country): string | undefined {
  // What a narrow column in a spreadsheet leaves of a number.
  if (/^\d[.,]?\d*E\+\d+$/i.test(cell)) return undefined;
  const { number } = readTypedNumber(cell, country);
  return !cell.startsWith("+") && isOneNumber(cell, number) ? number : cell;
}

// As colleagues write them in the interface's languages.
const YES = /^(yes|y|true|1|x|✓|ja|j|oui|s[ií]|да|ya|kyllä|はい)$/iu;
const NO = /^(no|n|false|0|-|nein|non|нет|tidak|nej|nei|ei|いいえ)$/iu;

const plain = (words: string) => words.toLowerCase().replaceAll(/[^\p{L}\d]+/gu, "");

interface Spelling {
  /** The file's own, where it shows, or else the user's. */
  figures?: string;
  isMonthFirst: boolean;
  /** The user's, in which months may be named. */
  language?: string;
  /** Of an amount, unless the file's word for it makes no sense. */
  currency?: string;
  /** Of phone numbers that name none. */
  country: Country;
}

/** Nothing for what makes no sense. */
function readCell(column: CsvColumn, cell: string, spelling: Spelling): unknown {
  const { as, fallback, labels = {} } = column;
  const { figures, currency, country } = spelling;
  const day = () => readDay(cell, spelling.isMonthFirst) ?? readDayWithMonth(cell, spelling.language);
  function positive(figure: string | number | null) {
    if (figure === null || Number(figure) < 0) return undefined;
    return Number(figure) || fallback;
  }
  const minor = () => (currency ? parseAmountToMinor(cell, currency, figures) : null);
  switch (as) {
    case "name":
    case "text":
    case "written":
      return cell;
    case "phone":
      return readPhone(cell, country);
    case "day":
      return day();
    case "planned":
      return day() ?? cell;
    case "time":
      return readSetTime(cell);
    case "minutes": {
      const minutes = positive(readFigure(cell.replace(/\s*min\p{L}*\.?$/iu, ""), figures));
      return typeof minutes === "number" ? `${minutes} min` : minutes;
    }
    case "id":
      return /^\d+/.exec(cell)?.[0];
    case "count":
      return positive(readFigure(cell, figures));
    case "figure":
      return positive(readFigure(cell, figures, 2));
    case "flag":
      return YES.test(cell) || (NO.test(cell) ? false : undefined);
    case "choice":
      return Object.keys(labels).find((value) => [value, labels[value]!].map(plain).includes(plain(cell)));
    case "currency":
      return readCurrency(cell);
    case "minor":
      return positive(minor());
    case "major": {
      const amount = minor();
      return positive(amount && minorToDecimal(amount, currency!));
    }
  }
}

interface Place {
  /** Of amounts beside which the file names none. */
  currency?: string;
  /** Of phone numbers without their country's code, "GB". */
  country?: string | null;
  /** The days that the list holds, and those around the event. */
  expected?: ReadonlySet<unknown>;
  /** What a new record is there, unless the file says otherwise. */
  usual?: object;
}

const read =
  (list: string) =>
  (
    text: string,
    language?: string,
    { currency: eventCurrency = "GBP", country, expected, usual }: Place = {},
  ): CsvFile => {
    const columns = CSV_COLUMNS[list]!.map((column) =>
      column.as === "currency" && column.fallback ? { ...column, fallback: eventCurrency } : column,
    );
    const [required] = columns as [CsvColumn];
    const linesBy = (delimiter: string) => csvCells(text, delimiter);
    const isTelling = (heading: string) => plain(heading) === plain(required.heading);
    const delimiter = [",", ";", "\t"].find((mark) => linesBy(mark)[0]?.some(isTelling)) ?? ",";
    const [headings = [], ...lines] = linesBy(delimiter);
    const names = headings.map(plain);
    const placeOf = ({ heading }: CsvColumn) => names.indexOf(plain(heading));
    // Our own files mark as text what a spreadsheet would take for a formula.
    const cellIn = (cells: string[], place: number) => (cells[place] ?? "").trim().replace(/^'(?=[=+\-@])/, "");

    const places = columns.map(placeOf);
    const days = columns.filter(({ as }) => as === "day" || as === "planned").map(placeOf);
    const spelling = {
      figures: figureLanguageOf(delimiter) ?? language,
      isMonthFirst: writesMonthFirst(
        lines.flatMap((cells) => days.map((place) => cellIn(cells, place))),
        language,
        expected,
      ),
      language,
      country: countryNamed(country) ?? defaultCountry(language),
    };
    const unknown = headings.filter((heading, at) => heading.trim() && !places.includes(at));
    const file: CsvFile = { rows: [], unnamed: [], unknown };
    const ofCurrency = columns.find(({ as }) => as === "currency");
    for (const [index, cells] of lines.entries()) {
      const line = index + 2;
      const namedCurrency = ofCurrency && cellIn(cells, placeOf(ofCurrency));
      const currency = namedCurrency ? readCurrency(namedCurrency) : eventCurrency;
      const given: Values = {};
      const unread: string[] = [];
      for (const [at, column] of columns.entries()) {
        if (places[at] === -1) continue;
        const cell = cellIn(cells, places[at]!);
        const empty = column.as === "choice" ? undefined : "";
        const value = cell ? readCell(column, cell, { ...spelling, currency }) : empty;
        if (value !== undefined) given[column.field] = value;
        else if (cell) unread.push(column.heading);
      }
      const fallbacks = Object.fromEntries(columns.map(({ field, fallback }) => [field, fallback]));
      const filled = Object.fromEntries(Object.entries(given).filter(([, value]) => value !== ""));
      const entry = { ...fallbacks, ...usual, ...filled };
      const name = cellIn(cells, places[0]!);
      const own = namedCurrency ? undefined : eventCurrency;
      if (entry[required.field]) file.rows.push({ line, name, entry, given, unread, currency: own });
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
export const CSV_READERS: Record<string, ReturnType<typeof read>> = {
  volunteers: parseVolunteersCsv,
  "press-accreditations": parsePressCsv,
  "accessibility-provisions": parseAccessibilityProvisionsCsv,
  sponsors: parseSponsorsCsv,
  crew: parseCrewCsv,
  passes: parsePassesCsv,
  "talent-bookings": parseArtistsCsv,
};
