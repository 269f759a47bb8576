/*
 * Checks which stored texts a typed search finds, and which it must miss. Names, emails and phone
 * numbers go through the word search, number plates through the one that ignores blanks and
 * hyphens.
 */
import { expect, test } from "vitest";
import { searchFor, searchForCode } from "./typed-search";

// Only the stored text gets further spellings: "Joerg Mueller" is also searched as "jorg muller",
// which "Müller Jörg" becomes. The typed "joe" isn't shortened to "jo", or it would find John.
// "07700" isn't in the stored number, so that row passes by its digits: "447700900123" contains
// "7700900123".
test.each([
  ["garcia", "Inés García-Nuñez", true],
  ["NUN\u0303EZ", "Inés García-Nuñez", true],
  ["O'Neill", "Sam O’Neill", true],
  ["o’neill", "Sam O'Neill", true],
  ["oneill", "Sam O’Neill", true],
  ["Jones, Zoë", "Zoe Jones", true],
  ["strasse soren", "Søren, Große Straße 5", true],
  ["ａｎｎ", "Ann", true],
  ["Ё", "Семён", true],
  ["Müller Jörg", "Joerg Mueller", true],
  ["Jörg Mueller", "Jörg Müller", true],
  ["Bräuer", "Braeuer", true],
  ["Nygaard", "Nygård", true],
  ["joe", "John Jones", false],
  ["Anna-Lena", "Anna Lena Groß", true],
  ["Annalena", "Anna-Lena Groß", true],
  ["Hans‑Jörg", "Hansjoerg Strauß", true],
  ['"Groß, J." <mailto:Jo@A.example>;', "Jo Groß jo@a.example", true],
  ["Sound and Light", "Brightwire Sound & Light", true],
  ["Sound & Light", "Brightwire Sound and Light", true],
  ["Sound and", "Brightwire Sound & Light", true],
  ["王小明", "小明 王", true],
  ["佐々木", "のぞみ 佐々木", true],
  ["山﨑たろう", "たろう 山﨑", true],
  ["07700 900123", "+44 7700 900123", true],
  ["ann-2", "ann-2@a.example", true],
  ["ann2", "ann-2@a.example", false],
  ["zoe ward", "Zoe Jones", false],
  [" ", "Zoe Jones", true],
])("'%s' finds '%s': %s", (typed, stored, isFound) => {
  // The null stands for an empty field, which must neither throw nor match.
  expect(searchFor(typed)(null, stored)).toBe(isFound);
});

test("a stage's number isn't looked for in phone numbers", () => {
  expect(searchFor("Stage 2")("Zoe Jones", "Stage 1", "+44 7700 900123")).toBe(false);
  expect(searchFor("Stage 2")("Zoe Jones", "Stage 2", "+44 7700 900123")).toBe(true);
  // Numbers of more than three digits are still looked for in phone numbers.
  expect(searchFor("Zoe 900123")("Zoe Jones", "Stage 2", "+44 7700 900123")).toBe(true);
});

test("several words may be in several texts", () => {
  expect(searchFor("Kit sound")("Kit Adeyemi", "Sound engineer")).toBe(true);
  expect(searchFor("Kit light")("Kit Adeyemi", "Sound engineer")).toBe(false);
});

test.each([
  ["bk21abc", "BK21 ABC"],
  ["B LX402", "B-LX 402"],
  ["B-LX 402", "BLX402"],
])("'%s' finds the number plate '%s'", (typed, stored) => {
  expect(searchForCode(typed)(null, stored)).toBe(true);
  expect(searchForCode(typed)("WX71 KDO")).toBe(false);
});
