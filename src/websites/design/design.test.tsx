/*
 * Plays through the design panel from trying out a look to what a visitor of the published site
 * gets. The canvas is judged by the CSS variables on its root element, the saved look by the
 * world's records, and the public page by a request to the local server. Where a test opens a
 * second screen it passes the same world on, so what was saved before is still there.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { createApi } from "../../../local-api/server.ts";
import { sites } from "../../../local-api/websites/records.ts";
import { publish } from "../../../local-api/websites/sites.ts";

const DESIGN = "/brand/10/websites/1?panel=design";
/**
 * Sets the whole text in one change, which makes it easy to leave a half typed colour in the
 * field.
 */
const setButtons = (colour: string) =>
  fireEvent.change(screen.getByRole("textbox", { name: "Buttons and links" }), { target: { value: colour } });
/**
 * Looks the element up at each call, so it can be repeated inside waitFor until the canvas has
 * caught up.
 */
const colourOnCanvas = () => document.querySelector<HTMLElement>(".ksw")!.style.getPropertyValue("--ksw-primary");

test("a look shows on the canvas at once, and to visitors once it is saved and published", async () => {
  const { world } = await openScreen(DESIGN);
  // Fetches the public page by the site's host name, from the same world but apart from the editor
  // on the screen.
  const visit = async () => (await createApi(world).request("http://lantern-hall.localhost/")).text();
  await press(/^Midnight/);
  await waitFor(() => expect(colourOnCanvas()).toBe("#f7b733"));
  await press("Discard changes");
  await waitFor(() => expect(colourOnCanvas()).toBe("#a63d1f"));

  setButtons("#12");
  // A save with #12 has to stop at the message, and the canvas has to keep #a63d1f, as a half
  // typed colour isn't previewed.
  await press("Save changes");
  await screen.findByText(/^Enter a colour/);
  expect(colourOnCanvas()).toBe("#a63d1f");
  // Typed without the hash sign, the colour is still expected as #123456 in the record and on the
  // canvas.
  setButtons("123456");
  await press("Save changes");
  await screen.findByText("Design saved");
  expect(sites(world).find("1")!.tokens).toMatchObject({ palette: { primary: "#123456", accent: "#e0a12b" } });
  expect(colourOnCanvas()).toBe("#123456");

  // Saving alone doesn't reach visitors: they still get #a63d1f until the site is published.
  expect(await visit()).toContain("--ksw-primary:#a63d1f");
  publish(world, sites(world).find("1")!, "Mara Lindqvist");
  expect(await visit()).toContain("--ksw-primary:#123456");
});

test("the brand's look takes the place of a website's own only once its user has agreed", async () => {
  const { sent } = await openScreen(DESIGN);
  await press("Apply your brand look");
  await screen.findByText(/^This replaces the website's own colours and fonts/);
  // Nothing may have been sent while the question is still open.
  expect(sent("apply-brand-kit")).toEqual([]);
  await press("Apply your brand look", await findDialog());
  await screen.findByText("Your brand look has been applied");
});

test("a look is kept by name for the brand's other websites", async () => {
  const { world } = await openScreen(DESIGN);
  await press("Save this look as a theme");
  await fill({ "Name of the theme": "Autumn" }, await findDialog());
  await press("Save", await findDialog());
  await press(/^Autumn/);
  // Another website of the same brand, opened on the same world, has to list the theme too.
  await openScreen("/brand/10/websites/2?panel=design", { world });
  await press("More actions: Autumn");
  (await screen.findByRole("menuitem", { name: "Delete" })).click();
  await press("Delete", await findDialog());
  await waitFor(() => expect(screen.queryByRole("button", { name: /^Autumn/ })).toBeNull());
});

test("Orin makes a look from a description, also where the logo can't be fetched", async () => {
  const { failNext } = await openScreen(DESIGN);
  (await screen.findByText("Let Orin make a theme")).click();
  const make = await screen.findByRole("button", { name: "Make a theme" });
  await fill({ Logo: "http://localhost/logo.png" });
  await screen.findByText(/its address is not public/);
  // The logo's address isn't public and the description is empty, so there is nothing to make a
  // look from.
  expect(make).toHaveProperty("disabled", true);

  await fill({ "Describe the look you want": "Dark, for a club" });
  // The first request fails and shows an alert. The second press works without filling in anything
  // again, so the form must have kept the description.
  failNext("/design/generate", { status: 500 });
  await press("Make a theme");
  await screen.findByRole("alert");
  await press("Make a theme");
  await screen.findByText(/You are previewing Orin’s theme/);
  expect(document.querySelector<HTMLElement>(".ksw")!.style.getPropertyValue("--ksw-background")).toBe("#14121c");
});
