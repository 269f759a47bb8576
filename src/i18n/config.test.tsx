import { expect, test } from "vitest";
import { startTranslations } from "./config";
import { storeLanguage } from "./languages";

test("the document speaks the chosen language after a reload", async () => {
  storeLanguage("de");
  await startTranslations();
  expect(document.documentElement.lang).toBe("de");
});
