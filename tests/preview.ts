// What `scripts/preview.mjs` runs once the dashboard is built.
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { switchPromotersOn } from "../local-api/promoters/commission/people.ts";
import { start } from "../local-api/server.ts";
import { addSeatedEvents } from "../local-api/tickets/seating/seed.ts";
import { launchBrowser } from "./browser.ts";
import { Visitor, type Role } from "./visitor.ts";

/**
 * Upper bound in pixels for the height of a picture; a page of 6000 is cut off at 4000.
 */
const TALLEST = 4000;

/**
 * Server and browser start side by side, and the world is filled before a page can be opened. The
 * returned functions share the map of visitors, through which a page leads back to its troubles.
 */
export async function startPreview(pages: string, out: string) {
  const [server, browser] = await Promise.all([start({ pages }), launchBrowser()]);
  addSeatedEvents(server.world);
  switchPromotersOn(server.world);
  const visitors = new Map<Page, Visitor>();
  mkdirSync(out, { recursive: true });

  function printTroubles(): void {
    // splice(0) empties each list while reading it, so a trouble is printed once, and the set
    // folds repeats within a batch. Pages other than the one pictured are included.
    for (const { troubles } of visitors.values())
      for (const trouble of new Set(troubles.splice(0))) console.log(`  ! ${trouble}`);
  }

  return {
    world: server.world,

    /** A Playwright page at the address, whole, in a browser context of its own. */
    async open(address: string, { as = "owner" as Role, width = 1440, language = "en-GB" } = {}): Promise<Page> {
      const visitor = await Visitor.arrive(browser, server, as, width, language);
      // Registered before loading, so that troubles met during the load are found by the next
      // printing.
      visitors.set(visitor.page, visitor);
      await visitor.load(address);
      return visitor.page;
    },

    /** Writes a picture of the page at its full height, or of the window while a dialog is open. */
    async shot(page: Page, name: string): Promise<void> {
      const visitor = visitors.get(page);
      if (visitor && !(await visitor.settle())) visitor.troubles.push("the page is still loading");
      const { width, height } = page.viewportSize()!;
      // An open dialog reports height 0, which is not taller than the window, so the window keeps
      // its size.
      const needed = await page.evaluate(() => ({
        width: document.documentElement.scrollWidth,
        height: document.querySelector("[aria-modal=true]") ? 0 : document.documentElement.scrollHeight,
      }));
      if (needed.width > width) visitor?.troubles.push(`the page is ${needed.width} px wide`);
      const path = join(out, `${name}-${width}.png`);
      const isTaller = needed.height > height;
      if (isTaller) await page.setViewportSize({ width, height: Math.min(needed.height, TALLEST) });
      await page.screenshot({ path, animations: "disabled" });
      // The old size is put back because the next shot reads its width and height from the
      // viewport.
      if (isTaller) await page.setViewportSize({ width, height });
      console.log(path);
      printTroubles();
    },

    async close(): Promise<void> {
      printTroubles();
      await Promise.all([browser.close(), server.stop()]);
    },
  };
}
