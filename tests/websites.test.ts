import { afterEach, expect, test, vi } from "vitest";
import { salesOf } from "../local-api/sales/ledger.ts";
import { sites, visits } from "../local-api/websites/records.ts";
import { publish } from "../local-api/websites/sites.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
afterEach(() => expect(dashboard.problems).toEqual([]));

test("an event's link leads to its website, where a visitor buys two tickets", async () => {
  const { world } = dashboard.server;
  publish(world, sites(world).find("3")!, "Mara Lindqvist");
  const before = salesOf(world, "102").orders.length;

  const page = await dashboard.open("/_outside/shop/event/the-velvet-foxes", { width: 380 });
  expect(new URL(page.url()).hostname).toBe("event-102.localhost");
  expect(await page.getByText("Seconds").locator("..").textContent()).toMatch(/\d/);

  const checkout = page.frameLocator("iframe");
  await checkout.getByRole("spinbutton").first().fill("2");
  await checkout.getByLabel("First name").fill("Ada");
  await checkout.getByLabel("Last name").fill("Crane");
  await checkout.getByLabel("Email").fill("ada@crane.example");
  await checkout.getByRole("button", { name: "Buy" }).click();
  await checkout.getByText(", paid").waitFor();

  const [order, ...others] = salesOf(world, "102").orders.slice(before);
  expect(others).toEqual([]);
  expect(order).toMatchObject({ traffic: { source: "website" }, tickets: [{}, {}] });
  expect(
    visits(world)
      .all(({ siteId }) => siteId === "3")
      .map(({ kind }) => kind),
  ).toEqual(["page", "checkout"]);
});
