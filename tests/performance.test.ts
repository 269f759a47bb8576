/*
 * Downloads the performance report as a PDF and checks the text extracted from it. One test varies
 * names, currency and sections against the local data; the other replaces two sections with
 * made-up rows, to get a long report with known totals. Both start from the print dialog, which
 * has to be open before a download is asked for.
 */
import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import { extractText } from "unpdf";
import { expect, test, vi } from "vitest";
import { USERS } from "../local-api/seed.ts";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

/** The text of each page of the report that the open dialog makes. */
async function download(page: Page): Promise<string[]> {
  // The wait is set up before the click, since a download that began earlier would be missed.
  const [file] = await Promise.all([
    page.waitForEvent("download"),
    page.getByRole("button", { name: "Download PDF" }).click(),
  ]);
  return (await extractText(new Uint8Array(await readFile(await file.path())))).text;
}

test("the report is printed afresh, as its options and the chosen currency say, and not at all while a section fails", async () => {
  const { world } = dashboard.server;
  // Cyrillic, the rupee sign and Japanese must come back as text, so the PDF has to carry
  // characters outside Latin.
  ticketTypes(world).change("281", { displayName: "Выходные ₹" });
  ticketTypes(world).change("282", { displayName: "二日通し券" });
  const page = await dashboard.openSignedIn("/event/108/performance");
  const openDialog = () => page.getByRole("button", { name: "Print report" }).click();

  await openDialog();
  const whole = (await download(page)).join();
  for (const text of [
    "4,434 tickets",
    "Выходные ₹",
    "二日通し券",
    "GROSS REVENUE",
    "Face Value",
    "BOX OFFICE SALES",
    "£0.00 £0.00",
  ])
    expect(whole).toContain(text);

  await page.getByRole("button", { name: "EUR", exact: true }).click();
  await openDialog();
  const inEuros = (await download(page)).join();
  expect(inEuros).toContain("454 tickets");
  expect(inEuros).not.toContain("£");
  await page.getByRole("button", { name: "All, in GBP" }).click();

  await openDialog();
  for (const name of ["Free tickets", "Box office sales", "Revenue", "Prices", "Refunds"])
    await page.getByRole("checkbox", { name, exact: true }).uncheck();
  expect(await page.getByRole("checkbox", { name: "Everything" }).isChecked()).toBe(false);

  let downloads = 0;
  page.on("download", () => downloads++);
  // The refusal holds for one request, so the later download from the same open dialog gets its
  // data.
  await page.route(/section=release_breakdown/, (route) => route.fulfill({ status: 403, json: {} }), { times: 1 });
  await page.getByRole("button", { name: "Download PDF" }).click();
  await page.getByText("no report was made").waitFor();
  expect(downloads).toBe(0);

  // Renamed while the dialog is open: the new name appears only if the data is fetched again at
  // the download.
  ticketTypes(world).change("282", { displayName: "Day Ticket" });
  const plain = (await download(page)).join();
  // The s flag lets the dot cross line breaks. With the unticked sections the total falls from
  // 4,434 to 4,288.
  expect(plain).toMatch(/Day Ticket.*Total 4,288/s);
  expect(plain).not.toMatch(/£|BOX OFFICE|refunded/);
});

test("every page of a long report is decorated once, and gross is left out for whom it is hidden", async () => {
  const page = await dashboard.openSignedIn("/event/101/performance", { email: USERS.producer.email });
  // 70 rows make 70 × 5 = £350 net and 70 × 6 = £420 gross, so either sum in the text tells which
  // one was printed.
  const rows = Array.from({ length: 70 }, (_, n) => ({
    release_type: `Row ${n}`,
    cost: 5,
    num_sales: 1,
    income: 5,
    grossIncome: 6,
  }));
  await page.route(/section=release_breakdown/, (route) =>
    route.fulfill({ json: { data: { release_breakdown: rows } } }),
  );
  await page.route(/section=sales/, (route) => route.fulfill({ json: { data: { sales: rows } } }));
  await page.getByRole("button", { name: "Print report" }).click();
  const pages = await download(page);
  expect(pages.length).toBeGreaterThan(2);
  // One heading and one date make two matches; a page decorated twice would give four.
  for (const text of pages) expect(text.match(/PERFORMANCE REPORT|GENERATED ON/g)).toHaveLength(2);
  expect(pages.join()).toContain("£350.00");
  expect(pages.join()).not.toMatch(/GROSS|£420/);
});
