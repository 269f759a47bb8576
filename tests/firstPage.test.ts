/*
 * Loads the sign-in page in a real browser and judges the files it fetched: their zipped weight,
 * the libraries among them and the styles for their classes. One load is shared by the checks on
 * content, and the weight is measured on a fresh load for each language.
 */
import { beforeAll, expect, it } from "vitest";
import { FIRST_PAGE_LIMIT, loadFirstPage, type FirstPage } from "../scripts/bench/first-page.mjs";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
let page: FirstPage;

beforeAll(async () => {
  page = await loadFirstPage(dashboard.browser, dashboard.server.url);
});

it.each(["en-GB", "ru"])("signs in with at most 200 kB in %s", async (language) => {
  const page = await loadFirstPage(dashboard.browser, dashboard.server.url, language);
  // Lists each file with its weight, so that a failure shows what grew.
  const weights = page.files.map(({ path, gzippedBytes }) => `${gzippedBytes} ${path}`).join("\n");
  expect(page.gzippedBytes, `The first page loads:\n${weights}\n`).toBeLessThanOrEqual(FIRST_PAGE_LIMIT);
});

// Each library is known by a text of its own that minifying leaves alone.
it.each([
  ["the rich-text editor", "ProseMirror-hideselection"],
  ["the phone numbering plans", "country_calling_codes"],
  ["drag and drop", "DndDescribedBy"],
  ["virtual lists", "isScrollingResetDelay"],
  ["the charts", "chart.keysHint"],
  ["QR codes", "too big to be stored in a QR Code"],
  ["the CSV reader", "UndetectableDelimiter"],
  ["ZIP files", "invalid zip data"],
  ["the HTML cleaner", "ALLOWED_URI_REGEXP"],
  ["maps", "libraries=places"],
  ["crash reports", "sentry.javascript."],
  ["the router", "data-discover"],
  ["the query cache", "Missing queryFn"],
])("signs in without %s", (_, mark) => {
  const scripts = page.files.filter(({ path }) => path.endsWith(".js"));
  // Without any scripts the next check would pass on an empty list.
  expect(scripts).not.toHaveLength(0);
  expect(scripts.filter(({ text }) => text.includes(mark)).map(({ path }) => path)).toEqual([]);
});

it("has a style for every class that it uses: src/app/front-door.css names all its modules", () => {
  const textOf = (ending: string) =>
    page.files.flatMap(({ path, text }) => (path.endsWith(ending) ? text : [])).join("\n");
  // Stylesheets escape special characters: ".tw\:flex" becomes ".tw:flex", which can be compared
  // with the name in the scripts.
  const styles = textOf(".css").replaceAll("\\", "");
  const classes = new Set(textOf(".js").match(/(?<=[\s"`])tw:[^\s"`]+/g));
  // Guards against a pattern that has stopped matching.
  expect(classes.size).toBeGreaterThan(100);
  expect([...classes].filter((name) => !styles.includes(`.${name.replaceAll("\\", "")}`))).toEqual([]);
});
