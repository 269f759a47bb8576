/*
 * Checks which name a download takes from its header: the encoded one first, then the plain one,
 * then the fallback.
 */
import { expect, test } from "vitest";
import { fileNameFromContentDisposition } from "./save-file";

// In the fifth case the last escape is cut short, so decoding throws and the plain name is used.
test.each([
  ["attachment; filename*=UTF-8''r%C3%A9sum%C3%A9.pdf", "résumé.pdf"],
  [`attachment; filename="old.pdf"; filename*=utf-8'en'new.pdf`, "new.pdf"],
  [`attachment; filename="doors list.csv"; size=3`, "doors list.csv"],
  ["attachment; filename=plain.csv", "plain.csv"],
  [`attachment; filename*=UTF-8''%E0%A4%A; filename="kept.csv"`, "kept.csv"],
  ["inline", "export.csv"],
  [null, "export.csv"],
])("%s names %s", (header, name) => expect(fileNameFromContentDisposition(header, "export.csv")).toBe(name));
