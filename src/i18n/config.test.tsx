import i18next from "i18next";
import { expect, onTestFinished, test } from "vitest";
import { changeLanguage, loadTexts, startTranslations } from "./config";
import { storeLanguage } from "./languages";

test("the document speaks the chosen language after a reload", async () => {
  onTestFinished(() => changeLanguage("en-GB"));
  storeLanguage("de");
  await startTranslations();
  expect(document.documentElement.lang).toBe("de");
});

test("a time that ends in a full stop doesn't double the sentence's", async () => {
  onTestFinished(() => changeLanguage("en-GB"));
  await changeLanguage("es-MX");
  await loadTexts(["eventShowDay"]);
  const sentence = i18next.t("eventShowDay:publicSheet.expires", { date: "10 ene 2027, 5:13 p.m." });
  expect(sentence).toMatch(/5:13 p\.m\.$/);
});
