/*
 * Runs sectionsNamedIn on one-line modules and compares which sections of "events" each brings
 * along. An empty list marks code that must pull nothing in, such as a lookup in another
 * catalogue, a route's path or an icon's name.
 */
import { expect, test } from "vitest";
import { sectionsNamedIn } from "./text-needs.ts";

test.each([
  [`const { t } = useTranslation("events", { keyPrefix: "tickets" });`, ["tickets"]],
  [`const keyPrefix = isOne ? "ticket" : "tickets"; useTranslation("events", { keyPrefix });`, ["ticket", "tickets"]],
  ['const { t } = useTranslation("events", { keyPrefix: "wizard" }); open("tickets", `${of} / ${all}`);', ["wizard"]],
  [`const { t } = useTranslation(["orders", "events"]); t("ticket.name");`, ["ticket"]],
  [`const { t } = useTranslation("home"); t("events:wizard.title");`, ["wizard"]],
  ['const check = (t: TFunction) => t(`${isOne ? "ticket" : "tickets"}.name`);', ["ticket", "tickets"]],
  [`export const LABELS = { start: "wizard.start" };`, ["wizard"]],
  ['const entry = (t: TFunction) => ({ startIcon: "wizard", label: t(`${kind}.name`) });', []],
  [`const { t } = useTranslation("auth"); t("wizard.title");`, []],
  [`export const route = { path: "tickets", catalogues: ["events"] };`, []],
])("%s brings %j along", (code, sections) => {
  // Results keep the order of this list. With "ticket" beside "tickets", a match on the mere start
  // of a name would show.
  expect(sectionsNamedIn(code, "events", ["ticket", "tickets", "wizard"])).toEqual(sections);
});
