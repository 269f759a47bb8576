/*
 * Pins how delimited text and workbooks become rows of trimmed cells. The text cases are plain
 * strings, while the workbooks are zipped in memory from small XML parts, so no fixture files are
 * needed.
 */
import { strToU8, zipSync } from "fflate";
import { expect, test } from "vitest";
import { parseCsvRows, readXlsxRows } from "./sheet-rows";

// "a;b;c" gives three parts by semicolon and one by comma, so "1,2" stays whole. "a,b;c" gives two
// either way, and only a strictly higher count would replace the comma.
test.each([
  [
    "the first line decides between signs",
    "a;b;c\n1,2;3;4",
    [
      ["a", "b", "c"],
      ["1,2", "3", "4"],
    ],
  ],
  [
    "a tie keeps the comma",
    "a,b;c\n1,2",
    [
      ["a", "b;c"],
      ["1", "2"],
    ],
  ],
  [
    "quoted cells hold signs, quotes and lines",
    '"a, ""b""",c\r\n"one\r\ntwo",d',
    [
      ['a, "b"', "c"],
      ["one\ntwo", "d"],
    ],
  ],
  ["a quote inside a cell is a letter", '6" pipe,1', [['6" pipe', "1"]]],
  [
    "what follows a quoted part belongs to its cell, and the next rows are read",
    'name,role\n"Big" Joe,bar\nIda,door',
    [
      ["name", "role"],
      ["Big Joe", "bar"],
      ["Ida", "door"],
    ],
  ],
  ["empty lines and white space go", "\uFEFF a\t b \r\r\t\r", [["a", "b"]]],
])("%s", (_, text, rows) => {
  expect(parseCsvRows(text)).toEqual(rows);
});

const workbook = (files: Record<string, string>) =>
  new Blob([
    zipSync(Object.fromEntries(Object.entries(files).map(([name, xml]) => [`xl/${name}.xml`, strToU8(xml)]))),
  ] as BlobPart[]);

test("the first sheet of a workbook is read, with its gaps, joined runs and no reading aids", async () => {
  const sheet = (cells: string) => `<worksheet><sheetData><row>${cells}</row><row><c/></row></sheetData></worksheet>`;
  // Sheet 10 comes first in the archive, but sheets are ordered by number, so sheet 2 is read.
  // "C1" leaves a gap at B, and the cell without a reference follows the last one.
  const file = workbook({
    sharedStrings:
      "<sst><si><t>unused</t></si><si><r><t>東京 </t></r><r><t>Radio</t></r><rPh><t>トウキョウ</t></rPh></si></sst>",
    "worksheets/sheet10": sheet('<c r="A1"><v>10</v></c>'),
    "worksheets/sheet2": sheet(
      '<c r="A1" t="s"><v>1</v></c><c r="C1" t="inlineStr"><is><r><t>in</t></r><r><t>line</t></r></is></c><c><v>4.5</v></c>',
    ),
  });
  expect(await readXlsxRows(file)).toEqual([["東京 Radio", "", "inline", "4.5"]]);
  expect(await readXlsxRows(workbook({}))).toEqual([]);
});
