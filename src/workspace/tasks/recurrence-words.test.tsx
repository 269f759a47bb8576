import { beforeAll, expect, test } from "vitest";
import { loadTexts, startTranslations } from "@/i18n/config";
import { getFormat } from "@/kernel/format/useFormat";
import { describeRecurrenceRule } from "./recurrence-words";

beforeAll(async () => {
  await startTranslations();
  await loadTexts(["eventManagement"]);
});

test.each([
  [null, ""],
  ["FREQ=DAILY", "Every day"],
  ["FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,TH;COUNT=1", "Every 2 weeks on Mon, Thu for 1 occurrence"],
  ["FREQ=YEARLY;UNTIL=20270305T235959Z", "Every year until 05 Mar 2027"],
  ["FREQ=DAILY;UNTIL=20271345", "Every day until 2027-13-45"],
])("%s reads %j", (rule, words) => expect(describeRecurrenceRule(rule, getFormat("en-GB"))).toBe(words));
