// A text key that no catalogue has fails the test that meets it.
import { afterEach, expect } from "vitest";
import { missingTexts } from "@/i18n/missing-texts";

afterEach(() => {
  const keys = [...missingTexts];
  missingTexts.clear();
  expect(keys, "texts that are missing, or whose catalogue isn't loaded").toEqual([]);
});
