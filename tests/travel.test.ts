/*
 * Follows one held hotel booking from its page through the card form in a frame and back. The
 * screen is checked first, then the server's own records, then what is left in the browser.
 */
import { expect, test, vi } from "vitest";
import { bookings } from "../local-api/travel/booking/bookings.ts";
import { earningsOf } from "../local-api/travel/money/earnings.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

test("a held price is paid in the provider's form, which leads back to the booking", async () => {
  const held = "1123456789abcdef0123456789";
  const page = await dashboard.openSignedIn(`/event/101/travel/hotels/${held}`);
  await page.getByRole("button", { name: "Continue to payment" }).click();
  await page
    .frameLocator("iframe[title='Card payment']")
    .getByRole("button", { name: /Pay now/ })
    .click();
  // The checks below read once without retrying, so this wait has to come before them.
  await page.getByText("Confirmed", { exact: true }).first().waitFor();
  expect(new URL(page.url()).pathname).toBe(`/event/101/travel/hotels/${held}`);
  expect(bookings(dashboard.server.world).find(held)?.status).toBe("confirmed");
  // The one-element array also demands that the booking earned exactly once.
  expect(earningsOf(dashboard.server.world).filter(({ ref }) => ref === held)).toMatchObject([{ payoutId: "4" }]);
  expect(await page.evaluate(() => Object.keys(localStorage).filter((name) => name.startsWith("travel-")))).toEqual([]);
  expect(dashboard.problems).toEqual([]);
});
