import { getI18n } from "react-i18next";
import { csvCells } from "./csv-cells";

export interface RecipientColumn {
  /** What `check` calls it. */
  name: string;
  label: string;
  /** Its name above a single cell, where the label explains the file. */
  shortLabel?: string;
  /** What the cell may hold, where that is a choice. */
  options?: readonly string[];
}

/** One kind of file: its columns in their order, and what its rows mean. */
export interface RecipientLayout<Recipient> {
  columns: readonly RecipientColumn[];
  /** The cells are trimmed, and at least as many as the columns. */
  read(cells: string[]): Recipient;
  /** What is wrong, by the columns' names. */
  check(recipient: Recipient): Partial<Record<string, string | false>>;
  /** Who it is: by this a mended file, when it is read again, takes the place of its earlier rows. */
  keyOf(recipient: Recipient): string[];
  /** What they get, where one person can get several things. */
  typeOf?(recipient: Recipient): string;
  /** Says that only some rows could be taken, where the usual words don't do. */
  partly?(counts: { imported: number; failed: number }): string;
  /** Words of its own for choosing the file. */
  words?: { drop: string; browse: string; template: string };
  /** A file to start from: these rows under the columns' labels. */
  template?: { fileName: string; rows: readonly (readonly string[])[] };
}

export interface FileRow {
  /** Counted from 1, as a spreadsheet does. */
  line: number;
  cells: string[];
}

export function judgeRow<Recipient>(layout: RecipientLayout<Recipient>, { cells }: FileRow) {
  const recipient = layout.read(cells.map((cell) => cell.trim()));
  const errors = layout.check(recipient);
  return { recipient, errors, isValid: !Object.values(errors).some(Boolean) };
}

/** Where each column stands under these headings, or -1. */
function placesOf(columns: readonly RecipientColumn[], headings: string[]): number[] {
  const lower = headings.map((heading) => heading.toLowerCase());
  const places = columns.map(({ name, label, shortLabel = label }) => {
    const names = [label, shortLabel, label.replace(/ *\(.*\)$/, "")].map((each) => each.toLowerCase());
    return lower.findIndex((heading) => names.includes(heading) || (name === "email" && /^e-?mail/.test(heading)));
  });
  const [first, last] = ["first", "last"].map((word) => columns.findIndex(({ name }) => name.startsWith(word)));
  // Beside a first name, "Name" is the last one.
  if (places[first!]! >= 0 && places[last!] === -1)
    places[last!] = lower.findIndex((heading) => /^(sur|family )?name$/.test(heading));
  return places;
}

function isHeader(cells: string[], places: number[]): boolean {
  // Whoever has an address is a recipient, even one called Last or writing from email.example.
  if (cells.some((cell) => cell.includes("@"))) return false;
  const isWord = [/first/i, /last/i, /e-?mail/i].some((word, place) => word.test(cells[place] ?? ""));
  return isWord || places.filter((place) => place >= 0).length >= 2;
}

/** Beside such a column, "Name" isn't the whole one. */
const PART_OF_NAME = /^(first|fore|given|vor|last|sur|family|nach|familien)[ _-]?name$/i;

/** Where one column has the whole name, as in a list of the crew, the rows as if first and last name had one each. */
function withNamesSplit(columns: readonly RecipientColumn[], rows: string[][]): string[][] {
  const header = rows.find((cells) => cells.some((cell) => cell.trim())) ?? [];
  const headings = header.map((cell) => cell.trim());
  const whole = headings.findIndex((heading) => /^(full )?name$/i.test(heading));
  const parts = columns.filter(({ name }) => /^(first|last)/.test(name));
  const isSplit = headings.some((heading) => PART_OF_NAME.test(heading)) || Math.max(...placesOf(parts, headings)) >= 0;
  if (whole < 0 || isSplit) return rows;
  return rows.map((cells) => {
    const [, first = "", last = ""] = /^(.*?)(?:\s+(\S+))?$/s.exec((cells[whole] ?? "").trim()) ?? [];
    return cells.toSpliced(whole, 1, ...(cells === header ? parts.map(({ label }) => label) : [first, last]));
  });
}

type Encoding = [name: string, word?: RegExp];

/** What spreadsheets on Windows save unless told otherwise, where that isn't "windows-1252", and a part of its words. */
const WINDOWS_ENCODINGS: Record<string, Encoding | undefined> = {
  ja: ["shift_jis", /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}]{2}/u],
  ru: ["windows-1251", /[а-яё]{3}/i],
};

/** The text of a file that a spreadsheet saved, without its byte-order mark. */
export function decodeText(bytes: ArrayBuffer): string {
  // What Excel calls "Unicode Text" is UTF-16, known by its mark or by the zero beside each Latin letter.
  const [first, second] = new Uint8Array(bytes);
  if ((first === 0xff && second === 0xfe) || second === 0) return new TextDecoder("utf-16le").decode(bytes);
  if ((first === 0xfe && second === 0xff) || first === 0) return new TextDecoder("utf-16be").decode(bytes);
  const own = WINDOWS_ENCODINGS[getI18n()?.language ?? ""];
  const encodings: Encoding[] = [["utf-8"], ...(own ? [own] : [])];
  for (const [name, word] of encodings)
    try {
      const text = new TextDecoder(name, { fatal: true }).decode(bytes);
      // Whoever reads Russian may have a German file, with "Müller" in it.
      if (!word || word.test(text)) return text;
    } catch {
      // The next one may be it.
    }
  return new TextDecoder("windows-1252").decode(bytes);
}

/** The rows of a CSV file, without its header and its empty lines. */
export async function readRecipientFile(file: Blob, columns: readonly RecipientColumn[]): Promise<FileRow[]> {
  const { default: Papa } = await import("papaparse");
  const text = decodeText(await file.arrayBuffer());
  // Empty lines would spoil the guess, but are needed for the rows' numbers.
  const { delimiter } = Papa.parse(text, { preview: 10, skipEmptyLines: "greedy" }).meta;
  const rows = withNamesSplit(columns, csvCells(text, delimiter))
    .map((cells, place) => ({
      line: place + 1,
      cells: Array.from({ length: Math.max(cells.length, columns.length) }, (_, at) => cells[at]?.trim() ?? ""),
    }))
    .filter(({ cells }) => cells.some(Boolean));
  const [header] = rows;
  const named = header ? placesOf(columns, header.cells) : [];
  if (!header || !isHeader(header.cells, named)) return rows;
  // A column may be left out or stand elsewhere. One under a heading of the user's own is known by its place.
  const places = named.map((place, usual) => (place < 0 && !named.includes(usual) ? usual : place));
  return rows.slice(1).map(({ line, cells }) => {
    const further = cells.filter((_, at) => at >= columns.length && !places.includes(at));
    return { line, cells: [...places.map((place) => cells[place] ?? ""), ...further] };
  });
}
