/*
 * Drives the guidelines page against the local API and compares what the user sees with what the
 * server then holds. One test follows a save refused for a font licence, the other the public page
 * from switching on to switching off.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { brandKitOf, guidelinesOf } from "../../../local-api/brands/guidelines.ts";
import { createApi } from "../../../local-api/server.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/guidelines";

test("a font file blocks the save, by name, until its licence is confirmed; what else the server keeps of it stays", async () => {
  const world = new World();
  // `weight` is not a field the page knows, so it shows whether a save keeps such extras. The
  // spaces around the name must be gone from the message.
  Object.assign(guidelinesOf(world, "10"), {
    typography: [{ name: " Wick Sans ", use: "body", url: "/fonts/wick.ttf", licence_confirmed: false, weight: 700 }],
    white_label_email_mode: "off",
  });
  const { user, sent } = await openScreen(PAGE, { world });
  await press("Add colour");
  await press("Save guidelines");
  await screen.findByText("Confirm the licence for Wick Sans before you save.");
  // The refusal has to come before any request.
  expect(sent("PUT /api/brands/10/guidelines")).toEqual([]);

  await user.click(screen.getByLabelText("This brand is licensed to use this font"));
  await press("Save guidelines");
  await screen.findByText("Brand guidelines saved");
  // The colour added before the refusal must still be in the form and go out with this save.
  expect(guidelinesOf(world, "10")).toMatchObject({
    colors: { length: 5 },
    typography: [{ weight: 700, licence_confirmed: true }],
    white_label_email_mode: "off",
  });
  expect(brandKitOf(world, "10").fonts).toMatchObject([{ name: "Wick Sans", usable: true }]);
});

test("the public page asks for its password and is gone when off; unsaved edits stay meanwhile", async () => {
  const { world, user } = await openScreen(PAGE);
  // Visits as an outsider: a body makes it a POST with a password, no body a plain GET.
  const visit = (body?: string) =>
    createApi(world).request(`/_outside/shop/brand-guidelines/${guidelinesOf(world, "10").page.token}`, {
      method: body ? "POST" : "GET",
      body,
    });
  const sharing = await screen.findByLabelText("Share these guidelines");
  // Both fields are filled before the switch is pressed, so its save must disturb neither of them.
  await fill({ Tagline: "Not saved yet", Password: "wick" });
  await user.click(sharing);
  await screen.findByText("Public page turned on");
  await press("Set password");
  await screen.findByText("Password set");
  screen.getByDisplayValue("Not saved yet");

  expect(await (await visit()).text()).not.toContain("Lamplight");
  expect((await visit("password=wrong")).status).toBe(403);
  expect(await (await visit("password=wick")).text()).toContain("Lamplight");
  await user.click(sharing);
  await screen.findByText("Public page turned off");
  // Even the right password gets 404 now, not 403.
  expect((await visit("password=wick")).status).toBe(404);
});
