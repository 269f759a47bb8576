/*
 * Opens a shared site map as a visitor and checks what it lists, what it says without a plan and
 * after the link is stopped, and how the ground under the map is fetched. Each test prepares a
 * world of its own before opening the screen, so neither depends on the other's data.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import { openScreen } from "@/test/screen";
import { links, stopLink } from "../../../local-api/portals/links.ts";
import { mapPlaces, siteMaps } from "../../../local-api/site/map-places.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Reads the list items of the card with this heading as whole texts, so name, quantity and icon
 * are checked together.
 */
const places = (title: string) => {
  const card = screen.getByRole("heading", { name: title }).closest("section")!;
  return within(card)
    .getAllByRole("listitem")
    .map(({ textContent }) => textContent);
};

test("the fire service sees what must stay clear and what it needs, also without a plan, until its link is stopped", async () => {
  const world = new World();
  siteMaps(world).change("1", { plan: null });
  mapPlaces(world).change("7", { quantity: 2 });
  await openScreen("/site-map/demo", { as: "visitor", world });
  await screen.findByRole("heading", { name: "Site map: Fire service" });
  screen.getByText("The event team has not added a site plan yet.");
  // The exact list shows that nothing else has slipped in; the list of places below is only
  // checked for one entry.
  expect(places("Keep clear")).toEqual(["Fire lane · Route"]);
  expect(places("Places you need")).toContain("First aid × 2 · First aid");

  // The page is opened anew after this, as a visitor who comes back to the same address.
  stopLink(world, links(world).find("site-map/demo")!);
  await openScreen("/site-map/demo", { as: "visitor", world });
  await waitFor(() => expect(document.querySelector("h1")?.textContent).toBe("This link no longer works"));
});

test("the ground under a linked map is a picture: no maps service learns the link", async () => {
  const world = new World();
  const placement = { lat: 51.4559, lng: -2.5953, rotation: 20, metres: 80 };
  siteMaps(world).change("1", { base_map: { kind: "road", opacity: 50, placement } });
  appConfig.PLAIN_STILL_MAPS = "/maps";
  await openScreen("/site-map/demo", { as: "visitor", world });
  const map = await screen.findByRole("application");
  const ground = map.querySelector("img")!;
  // The comma between latitude and longitude is encoded as %2C in the picture's address.
  expect(ground.src).toContain("center=51.4559%2C-2.5953");
  // With this policy the browser tells the picture's server only the site's origin, without the
  // path that holds the link's token.
  expect(ground.referrerPolicy).toBe("origin");
  expect(document.querySelector("script[src*=maps]")).toBeNull();
});
