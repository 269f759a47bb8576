import { expect, onTestFinished, test } from "vitest";
import { changeLanguage, startTranslations } from "./config";
import { storeLanguage } from "./languages";

test("the document speaks the chosen language after a reload", async () => {
  onTestFinished(() => changeLanguage("en-GB"));
  storeLanguage("de");
  await startTranslations();
  expect(document.documentElement.lang).toBe("de");
});
