/*
 * Pins the wording of recurrence rules, in English for the parts of a rule and in Japanese and
 * Russian for the plural forms.
 */
import { beforeAll, expect, onTestFinished, test } from "vitest";
import { changeLanguage, loadTexts, startTranslations } from "@/i18n/config";
import { getFormat } from "@/kernel/format/useFormat";
import { describeRecurrenceRule } from "./recurrence-words";

// describeRecurrenceRule reads its texts from the shared i18n instance, so they must be loaded
// before the first case.
beforeAll(async () => {
  await startTranslations();
  await loadTexts(["eventManagement"]);
});

// The last row has a month 13: a date that doesn't exist is shown as digits, not formatted.
test.each([
  [null, ""],
  ["FREQ=WEEKLY;BYDAY=TU", "Every week on Tue"],
  ["FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,TH;COUNT=1", "Every 2 weeks on Mon, Thu for 1 occurrence"],
  ["FREQ=YEARLY;UNTIL=20270305T235959Z", "Every year until 05 Mar 2027"],
  ["FREQ=DAILY;UNTIL=20271345", "Every day until 2027-13-45"],
])("%s reads %j", (rule, words) => expect(describeRecurrenceRule(rule, getFormat("en-GB"))).toBe(words));

// Russian puts 21 in the same plural class as 1, so the plural form alone can't tell "every month"
// from "every 21 months".
test.each([
  ["ja", 1, "毎月"],
  ["ja", 2, "2か月ごと"],
  ["ru", 1, "Каждый месяц"],
  ["ru", 21, "Раз в 21 месяц"],
])("in %s, every %i months reads %s", async (language, interval, words) => {
  // Registered before the switch, so the language is put back even if the expectation fails.
  onTestFinished(() => changeLanguage("en-GB"));
  await changeLanguage(language);
  expect(describeRecurrenceRule(`FREQ=MONTHLY;INTERVAL=${interval}`, getFormat(language))).toBe(words);
});
