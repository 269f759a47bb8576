/*
 * Holds the real catalogues to the English ones, then pins the rules of that comparison on a few
 * made-up texts. The first test goes through readTexts and so depends on the files on disk; the
 * others hand their own texts to faultOf and findFaults.
 */
import { expect, test } from "vitest";
import { SUPPORTED_LANGUAGES } from "../../src/i18n/languages.ts";
import { faultOf, findFaults } from "./faults.ts";
import { catalogueNames, readTexts } from "./files.ts";

test.each(SUPPORTED_LANGUAGES.map(({ code }) => code))(
  "%s has every text, and each fits the English one",
  (language) => {
    // Faults are gathered from all catalogues before the check, so one failing run lists them
    // together.
    const faults = catalogueNames().flatMap((name) => {
      const { missing, wrong } = findFaults(readTexts(language, name), readTexts("en-GB", name), language);
      return [...missing.map((key) => `${key} is missing`), ...wrong].map(
        (fault) => `locales/${language}/${name}.json: ${fault}`,
      );
    });
    expect(faults, "`npm run texts` lists what is missing, and takes the translations").toEqual([]);
  },
);

const english = {
  greeting: "Hello {{name}}, <b>welcome</b>\n{first_name} ",
  orders_one: "1 order",
  orders_other: "{{count}} orders",
  seats: "{{count}} seats",
};

// A singular may leave out the count only where its form stands for 1 alone. In French it covers 0
// too and in Russian also 21, so the same kind of text that is right in German is a fault there.
test.each([
  ["de", "greeting", "<b>Willkommen</b>, {{name}}\n{first_name} ", "right"],
  ["de", "greeting", "<b>Willkommen</b>, {{nome}}\n{first_name} ", "placeholders"],
  ["de", "greeting", "Willkommen, {{name}}\n{first_name} ", "tags"],
  ["de", "greeting", "<b>Willkommen</b>, {{name}}\n{vorname} ", "single braces"],
  ["de", "greeting", "<b>Willkommen</b>, {{name}} {first_name} ", "line breaks"],
  ["de", "greeting", "<b>Willkommen</b>, {{name}}\n{first_name}", "spaces"],
  ["de", "orders_one", "Eine Bestellung", "right"],
  ["fr", "orders_one", "1 commande", "also counts 0"],
  ["fr", "seats", "Places : {{count}}", "no-break blank"],
  ["fr", "seats", "Places\u00a0: {{count}}", "right"],
  ["ru", "orders_one", "Заказ", "also counts 21"],
  ["ru", "orders_few", "{{count, number}} заказа", "right"],
  ["ru", "seats_few", "{{count}} места", "right"],
  ["de", "orders_other", " ", "empty"],
  ["de", "order", "Bestellung", "no English"],
])("in %s, %s may read «%s»: %s", (language, key, text, fault) => {
  // The last column need only be part of the fault; no fault at all reads as "right".
  expect(faultOf(key, text, english, language) ?? "right").toContain(fault);
});

test("a language lacks the forms that it needs for the numbers up to 200", () => {
  const own = { greeting: "…", orders_one: "…", orders_other: "…", seats: "…" };
  // Russian takes few for 2 and many for 5, which English doesn't have.
  expect(findFaults(own, english, "ru").missing).toEqual(["orders_few", "orders_many"]);
  expect(findFaults(own, english, "fr").missing).toEqual([]);
  // A zero text in English is asked of French too, although French plural rules have no such form.
  expect(findFaults(own, { ...english, orders_zero: "No orders" }, "fr").missing).toEqual(["orders_zero"]);
});
