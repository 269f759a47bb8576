/*
 * Runs the shared i18next instance through the functions that start it, switch its language and
 * load catalogues, and checks the texts that come out at the end. The instance and the stored
 * language outlive a single test, so each test that switches the language puts "en-GB" back when
 * it finishes.
 */
import i18next from "i18next";
import { expect, onTestFinished, test, vi } from "vitest";
import { comma, noted, sentences, titled } from "@/kit/values/sentences";
import { changeLanguage, loadTexts, startTranslations } from "./config";
import { storeLanguage } from "./languages";
import { missingTexts } from "./missing-texts";

test("the document speaks the chosen language after a reload", async () => {
  onTestFinished(() => changeLanguage("en-GB"));
  storeLanguage("de");
  await startTranslations();
  expect(document.documentElement.lang).toBe("de");
});

test.each([
  ["en-GB", "Sales of 3,980 tickets."],
  ["de", "3.980"],
])("a count reads as figures do in %s", async (language, text) => {
  onTestFinished(() => changeLanguage("en-GB"));
  await changeLanguage(language);
  await loadTexts(["venueOps"]);
  expect(i18next.t("venueOps:settlements.calc.ticket_income", { count: 3980 })).toContain(text);
});

// The last part of each key is empty, "undefined" or "null", so the handler answers with a dash
// before it would report the key.
test.each(["states.", "states.undefined", "states.null", ""])(
  "the text of a state that the server leaves out is a missing value (%j)",
  (key) => expect(i18next.t(key)).toBe("—"),
);

test("a state that is new to the catalogues is shown in words, and reported", () => {
  // Keeps the expected report out of the console, where a missing text makes tests fail.
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  expect(i18next.t("states.newly_invented")).toBe("Newly invented");
  // Deleting proves that the key was noted, and leaves the set without it for later tests.
  expect(missingTexts.delete("states.newly_invented")).toBe(true);
});

test("a value that the server leaves out of its own choice of words is shown as missing", async () => {
  await loadTexts(["eventOps"]);
  expect(i18next.t("eventOps:tiles.generic.progress", { total: 8 })).toBe("— of 8 done");
});

// The patterns are anchored at the end: "p.m.." would not match, as the second full stop stands
// where the text should be over.
test.each([
  ["es-MX", "10 ene 2027, 5:13 p.m.", /5:13 p\.m\.$/],
  ["ru", "10 янв. 2027 г.", /2027 г\.$/],
])("a date that ends in a full stop doesn't double the sentence's in %s", async (language, date, end) => {
  onTestFinished(() => changeLanguage("en-GB"));
  await changeLanguage(language);
  await loadTexts(["eventShowDay"]);
  expect(i18next.t("eventShowDay:publicSheet.expires", { date })).toMatch(end);
});

// The `false` between the sentences leaves no trace, and a sentence that already ends in "。" gets
// no further stop, even in Indonesian.
test.each([
  ["ja", "実施中（4）", "種類。並べ替え。絞り込み。", "写真、動画"],
  ["id", "実施中 (4)", "種類. 並べ替え。 絞り込み。", "写真, 動画"],
])("texts stand side by side as %s sets them", async (language, counted, read, list) => {
  onTestFinished(() => changeLanguage("en-GB"));
  await changeLanguage(language);
  expect(noted("実施中", 4)).toBe(counted);
  expect(titled("種類", sentences("並べ替え。", false, "絞り込み。"))).toBe(read);
  expect(["写真", "動画"].join(comma())).toBe(list);
});
