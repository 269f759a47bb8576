/*
 * Checks that printing the report page yields only a note, unless the page's own button started
 * the print.
 */
import { expect, test } from "vitest";
import { printsOf } from "../local-api/social/insights/event-report.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("an event's report is on paper only when its own button prints it", async () => {
  const page = await dashboard.openSignedIn("/brand/10/social/event-report?event_id=101");
  const note = page.getByText("To print this report, use the “Print report” button on its page.");
  const report = page.getByText("Where the sales came from");
  await report.waitFor();
  // Looks at the page as on paper and gives, in this order, whether the note, the report and the
  // navigation show. It then goes back to the screen's view for the next step.
  const isOnPaper = async () => {
    await page.emulateMedia({ media: "print" });
    const seen = [
      await note.isVisible(),
      await report.isVisible(),
      await page.getByRole("navigation").first().isVisible(),
    ];
    await page.emulateMedia({ media: null });
    return seen;
  };
  expect(await note.isVisible()).toBe(false);
  expect(await isOnPaper()).toEqual([true, false, false]);

  // Replaced so that no print dialog opens. The afterprint event is therefore dispatched by hand
  // below, which must withdraw the permission again.
  await page.evaluate(() => (window.print = () => {}));
  await page.getByRole("button", { name: "Print report" }).click();
  await page.locator(".social-event-report[data-print-authorised]").waitFor();
  expect(await isOnPaper()).toEqual([false, true, false]);
  await page.evaluate(() => dispatchEvent(new Event("afterprint")));
  expect(await isOnPaper()).toEqual([true, false, false]);
  expect(printsOf(dashboard.server.world, "101")).toHaveLength(1);
  expect(dashboard.problems).toEqual([]);
});
