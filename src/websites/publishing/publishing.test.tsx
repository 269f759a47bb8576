/*
 * Drives the builder's screens against a local API whose records live in a World, and compares
 * them with what a visitor is served. The screen and asVisitor share one World, so what is pressed
 * in the builder shows up in the visitor's page. Records are changed before openScreen, so that
 * the screen loads them as they then are. Failures and delays come from failNext and hold, which
 * have to be called before the press that sends the request.
 */
import { fireEvent, screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { createApi } from "../../../local-api/server.ts";
import { languages } from "../../../local-api/websites/languages/languages.ts";
import { blocks, domains, sites } from "../../../local-api/websites/records.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Builds an API for each call, so nothing but the World carries over from one visit to the next.
 * The host name picks the website, and the page comes back as plain text to search in.
 */
const asVisitor = async (world: World, path = "/") =>
  (await createApi(world).request(`http://lantern-hall.localhost${path}`)).text();

test("a first publishing names what is missing, and leads to the website's addresses", async () => {
  const world = new World();
  // Taking away the blocks of website 2 is what makes the dialog say that its home page is empty.
  for (const { id } of blocks(world).all(({ siteId }) => siteId === "2")) blocks(world).remove(id);
  const { failNext } = await openScreen("/brand/10/websites/2", { world });
  // Refused before the dialog opens, so its list starts out incomplete; the findings are expected
  // only after "Try again".
  failNext("/domains", { status: 403 });
  await press("Publish");
  const dialog = await findDialog();
  await within(dialog).findByText(/You can still publish/);
  await press("Try again", dialog);
  await within(dialog).findByText("Your home page is empty");
  await press("Add a web address", dialog);
  await press("Add a web address", await screen.findByRole("complementary", { name: "Domains" }));
  await press("Add web address", await findDialog());
  await screen.findByText("Primary");
  await press("Publish");
  await press("Publish", await findDialog());
  const link = await screen.findByRole("link", { name: "Open website" });
  expect(link.getAttribute("href")).toContain("a-season-of-lights.localhost");
});

test("visitors see changes once they are published, an earlier version once it is restored, and nothing offline", async () => {
  const world = new World();
  // The answer is dropped: this visit is made for its effect on the World, ahead of the change of
  // name.
  await asVisitor(world);
  sites(world).change("1", { name: "Lantern Hall and Cellar" });
  expect(await asVisitor(world)).not.toContain("and Cellar");
  await openScreen("/brand/10/websites/1?panel=history", { world });
  await press("Publish changes");
  await press("Publish changes", await findDialog());
  await screen.findByText("Your website is live");
  expect(await asVisitor(world)).toContain("and Cellar");
  await press("Done");

  // The row is kept as an element, so that "Live now" is later looked for in version 1 and not in
  // whichever row happens to carry it.
  const first = (await screen.findByText("Version 1")).closest("li")!;
  await press("Restore this version", first);
  await press("Restore and publish");
  await within(first).findByText("Live now");
  expect(await asVisitor(world)).not.toContain("and Cellar");

  // The restored version is live while the draft still has the new name, so there are changes to
  // publish and the dialog can be opened again.
  await press("Publish changes");
  await within(await findDialog()).findByText(/^Version 1 is live again, until you publish/);
  await press("Take website offline", await findDialog());
  await press("Take offline");
  await screen.findByText("Offline");
  expect(await asVisitor(world)).toBe("There is no website at this address.");
  // A query that returns null is needed here, as the getBy and findBy kinds throw when nothing
  // matches.
  expect(screen.queryByText("Live now")).toBeNull();
});

test("a website whose own domain has lost its records isn't told as live, and leads to its addresses", async () => {
  const world = new World();
  await asVisitor(world);
  sites(world).change("1", { name: "Lantern Hall and Cellar" });
  // The address the website had gives up its place first, so that the custom domain created next
  // is the primary one.
  domains(world).all(({ siteId }) => siteId === "1")[0]!.is_primary = false;
  // The record counts as verified, yet the dialog is expected to warn that visitors can't open it:
  // the flag alone doesn't make an address reachable.
  const lost = { name: "www.hall.example", is_custom: true, is_primary: true, is_verified: true };
  domains(world).create({ brandId: "10", siteId: "1", ...lost });
  await openScreen("/brand/10/websites/1", { world });
  await press("Publish changes");
  const dialog = await findDialog();
  await within(dialog).findByText(/^Visitors can’t open your primary web address/);
  await press("Publish changes", dialog);
  await within(await findDialog()).findByText("Website published");
  // Publishing itself succeeds, but a link that wouldn't open isn't offered for copying.
  expect(screen.queryByText("Copy link")).toBeNull();
  await press("Manage web addresses", await findDialog());
  await screen.findByText("Waiting for your records");
  expect(screen.queryByText(/^This address can become the primary address/)).toBeNull();
  await press("Settings");
  await screen.findByText(/^Visitors can’t open your primary web address/);
});

test("whoever publishes reads that translations are published by themselves, where a language is live", async () => {
  const world = new World();
  await asVisitor(world);
  const own = { brandId: "10", siteId: "1" };
  // An object in live marks a language as published, and null one that isn't. The sentence looked
  // for further down therefore names German and leaves French out.
  languages(world).create({ ...own, locale: "de", name: "Deutsch", live: {} });
  languages(world).create({ ...own, locale: "fr", name: "Français", live: null });
  sites(world).change("1", { name: "Lantern Hall and Cellar" });
  await openScreen("/brand/10/websites/1", { world });
  await press("Publish changes");
  await press("Publish changes", await findDialog());
  await screen.findByText(/^In German, texts that you have changed show in the original language until/);
  await press("See translations");
  await screen.findByRole("complementary", { name: "Languages" });
});

test("what is still being saved is published with the rest, and nothing is where it can't be saved", async () => {
  const world = new World();
  const { failNext, hold } = await openScreen("/brand/10/websites/1", { world });
  const save = "PATCH /api/brands/10/sites/1/pages/101/blocks";
  // Leaving the field ends the edit and sets off the save, and "Publish changes" is pressed
  // straight after, while that save is still open or has just failed.
  async function write(before: string, after: string) {
    await press(`Edit text: ${before}`);
    fireEvent.change(screen.getByLabelText("Edit text"), { target: { value: after } });
    fireEvent.blur(screen.getByLabelText("Edit text"));
    await press("Publish changes");
  }
  // The save is held before the text is written. Until release() is called visitors must go on
  // reading "Nights that glow", which shows that publishing waits for the save instead of
  // overtaking it.
  const release = hold(save);
  await write("Nights that glow", "Nights that shine");
  await press("Publish changes", await findDialog());
  expect(await asVisitor(world)).toContain("Nights that glow");
  release();
  await screen.findByText("Your website is live");
  expect(await asVisitor(world)).toContain("Nights that shine");
  await press("Done");

  // With a failed save the dialog names the unsaved changes, and the way on is to cancel and save
  // again.
  failNext(save, { status: 500 });
  await write("Nights that shine", "Nights that last");
  await within(await findDialog()).findByText(/^You have changes you haven’t saved yet/);
  await press("Cancel");
  await press("Try again");
  await screen.findByText("Saved");
});

test("the figures of the days before stay when others can't be loaded", async () => {
  const { failNext, user } = await openScreen("/brand/10/websites/1?panel=visitors");
  await screen.findByText("Most viewed pages");
  // Two failures are queued, and both have to be used up before "Try again" is pressed, since that
  // press is expected to bring the new figures.
  failNext("/visitors", { status: 500, times: 2 });
  await user.click(screen.getByRole("combobox", { name: "Days to show" }));
  await user.click(await screen.findByRole("option", { name: "Last 7 days" }));
  await screen.findByText(/These figures are still for/);
  await press("Try again");
  await screen.findByText(/We count visits/);
  expect(screen.queryByText(/These figures are still for/)).toBeNull();
});
