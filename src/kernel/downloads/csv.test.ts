import { expect, it } from "vitest";
import { toCsvText } from "./csv";

it.each([
  [[], undefined, null],
  [
    [
      { a: 0, b: null },
      { b: 2, c: 3 },
    ],
    undefined,
    "0,\n,2\n",
  ],
  [[["Doyle, Ada", 'the "Foxes"', "two\nlines"]], undefined, '"Doyle, Ada","the ""Foxes""","two\nlines"\n'],
  [[["1,5", "a;b"]], { columnDelimiter: ";", lineDelimiter: "\r\n" }, '1,5;"a;b"\r\n'],
])("writes %j so that it reads back the same", (rows, delimiters, text) => {
  expect(toCsvText(rows, delimiters)).toBe(text);
});
