/*
 * Feeds filled catalogues to a real i18next instance, so that the plural keys that `fillGaps`
 * writes are checked against those that i18next asks for. Each test passes only what a language
 * has of its own; the English side is the same for all.
 */
import { createInstance } from "i18next";
import { expect, test } from "vitest";
import { fillGaps, type Texts } from "./fill-gaps";

const english: Texts = {
  title: "Orders",
  too_many: "Too many",
  panel: { open: "Open", close: "Close" },
  orders_one: "{{count}} order",
  orders_other: "{{count}} orders",
  hours_one: "1 hour",
  hours_other: "{{count}} hours",
  calls: "{{count}} call",
  calls_other: "{{count}} calls",
};

function read(own: Texts, language: string) {
  const i18n = createInstance({
    lng: language,
    resources: { [language]: { texts: fillGaps(own, english, language) } },
  });
  // With the resources at hand, `initAsync: false` finishes the start within this call, so `t` can
  // be returned at once.
  void i18n.init({ defaultNS: "texts", initAsync: false });
  return i18n.t;
}

test("a text that a language lacks reads in English, whatever its section has", () => {
  const t = read({ panel: { open: "Öffnen" } }, "de");
  expect([t("title"), t("panel.open"), t("panel.close"), t("too_many")]).toEqual([
    "Orders",
    "Öffnen",
    "Close",
    "Too many",
  ]);
});

test("the forms for different numbers come from one language, and a missing one reads as the general form", () => {
  const fr = read(
    { orders_one: "{{count}} commande", orders_other: "{{count}} commandes", hours_one: "1 heure" },
    "fr",
  );
  expect([0, 2, 1_000_000].map((count) => fr("orders", { count }))).toEqual([
    "0 commande",
    "2 commandes",
    "1000000 commandes",
  ]);
  // French has no general form for the hours, so both forms come from English. French counts 0 as
  // singular, and "1 hour" has no `{{count}}`, so the general form replaces it: hence "1 hours".
  expect([0, 1, 2].map((count) => fr("hours", { count }))).toEqual(["0 hours", "1 hours", "2 hours"]);

  // 5 takes the form "many", which is filled from `calls_other`; 21 is singular and reads the bare
  // `calls`.
  const ru = read({ calls: "{{count}} вызов", calls_other: "{{count}} вызова" }, "ru");
  expect([21, 5].map((count) => ru("calls", { count }))).toEqual(["21 вызов", "5 вызова"]);
  expect([1, 3, 21].map((count) => ru("orders", { count }))).toEqual(["1 order", "3 orders", "21 order"]);
});
