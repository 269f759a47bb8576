import type { Page } from "playwright-core";
import { extractText } from "unpdf";
import { expect, test } from "vitest";
import { crew, crewFields } from "../local-api/people/crew.ts";
import { enter } from "../local-api/workspace/collection.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/** What stands on each sheet. */
const printed = async (page: Page, paper: Parameters<Page["pdf"]>[0] = { format: "A4" }) =>
  (await extractText(new Uint8Array(await page.pdf(paper)))).text;

test("a long list is printed to its last row, without a blank sheet", async () => {
  const names = Array.from({ length: 150 }, (_, place) => `Steward ${place + 1}.`);
  for (const name of names) enter(dashboard.server.world, "crew", crew, { ...crewFields, name, eventId: "101" });
  const page = await dashboard.openSignedIn("/event/101/management/crew");
  await page.getByText(names[0]!).waitFor();
  const sheets = await printed(page);
  expect(names.filter((name) => !sheets.join().includes(name))).toEqual([]);
  expect(sheets.filter((words) => !words.includes("Steward"))).toEqual([]);
  await expect.poll(() => page.getByText(/^Steward \d+/).count()).toBeLessThan(60);
});

test("a panel is printed whole, without the page behind it", async () => {
  const page = await dashboard.openSignedIn("/event/101/management/contracts?contract=4");
  await page.getByText("5. Cancellation").waitFor();
  const words = (await printed(page, { width: "6in", height: "4in" })).join(" ");
  expect(words.match(/Deposit|Cancellation|History/g)).toEqual(["Deposit", "Cancellation", "History"]);
  expect(words).not.toMatch(/Juniper Vale|Send a reminder/);
});
