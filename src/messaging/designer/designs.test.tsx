/*
 * Drives the designs list and the editor the way a person would, by roles, labels and visible
 * texts. Behind them is a local API whose records, reached through world, the tests also read and
 * change directly. A change made there after the screen has loaded plays the teammate and leaves
 * the screen with an outdated version. Other tests make chosen requests fail or give them a fixed
 * answer, and look at what the screen keeps.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, it } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { designs } from "../../../local-api/messaging/designs/designs";
import { settingsOf } from "../../../local-api/messaging/records";

const LIST = "/brand/10/messaging/designs";
/**
 * Waits for the card to appear, so it must be awaited; it also holds off the next step until the
 * list is shown.
 */
const card = (name: string) => screen.findByRole("listitem", { name });
const block = (name: RegExp) => screen.findByRole("group", { name });

it("copies a ready-made design and makes the copy the default, also after a teammate's change", async () => {
  const { user, world } = await openScreen(LIST);
  await user.click(within(await card("Letter")).getByRole("link", { name: "Copy and change" }));
  await user.click(await block(/^Footer/));
  await fill({ "Postal address": "1 Quay Street" });
  await press("Save design");

  const copy = await card("Letter (your copy)");
  // Looks at the stored record, so the address is known to have been saved and not merely
  // displayed.
  expect(JSON.stringify(designs(world).all().at(-1))).toContain("1 Quay Street");
  // The button is enabled once the settings are loaded. Raising their version before that could
  // let the screen read the new one, and no conflict would arise.
  await waitFor(() =>
    expect(within(copy).getByRole("button", { name: "Make default" })).toHaveProperty("disabled", false),
  );
  // The screen still holds the older version, so the first press meets a conflict and the second
  // goes through.
  settingsOf(world, "10").version++;
  await press("Make default", copy);
  await screen.findByText(/A teammate changed your settings/);
  await press("Make default", copy);
  await screen.findByText("Letter (your copy) is now your default design.");
  // The default design can be neither made default nor deleted, so no button is left. Its link for
  // changing it has another role and isn't counted.
  expect(within(copy).queryAllByRole("button")).toEqual([]);
});

it("opens no empty form where a design can't be read", async () => {
  await openScreen(`${LIST}/1`, {
    // Both failures are used up before the message shows, so the later "Try again" gets a real
    // answer.
    before: ({ failNext }) => failNext(/GET .*\/designs\/1$/, { times: 2 }),
  });
  await screen.findByText("We couldn't load your designs.");
  expect(screen.queryByLabelText("Name")).toBeNull();
  await press("Try again");
  await block(/^Footer/);
});

it("keeps what somebody types over a design that a teammate deletes", async () => {
  const { world } = await openScreen(`${LIST}/1`);
  await press("Add Heading");
  // The record goes after the editor has loaded it, so it is the save that finds it missing.
  designs(world).remove("1");
  await press("Save design");
  // The first press opens a dialog, and this one confirms the save inside it.
  await press("Save design", await findDialog());
  await screen.findByText("This doesn't exist any more", { selector: "form *" });
  await screen.findByText("Your heading");
});

it("reads a design by itself where the list has no blocks of it", async () => {
  // The listed design has no blocks, so a footer on screen can only come from reading the design
  // by itself.
  const listed = { id: "1", name: "House style", version: 1, design_document: { blocks: [], settings: {} } };
  await openScreen(`${LIST}/1`, { before: ({ answerWith }) => answerWith(/GET .*\/designs$/, { data: [listed] }) });
  expect(await block(/^Footer/)).toBeTruthy();
});

it("deletes a design only at the version that was seen", async () => {
  const { world } = await openScreen(LIST);
  const own = await card("House style");
  designs(world).change("1", { version: 2 });
  // The screen knows version 1 and the record is at 2, so the first round ends in a conflict. The
  // second deletes the brand's only own design, and the text for an empty group appears.
  for (const outcome of [/A teammate changed this design/, /Your team has not made its own design yet/]) {
    await press("Delete", own);
    await press("Delete", await findDialog());
    await screen.findByText(outcome);
  }
});

it("says who changed a design meanwhile, and keeps both people's changes", async () => {
  const { world } = await openScreen(`${LIST}/1`);
  await press("Add Heading");
  // Holds on to the stored record, so the checks at the end see what the save made of it: the
  // teammate's name and the heading added here.
  const row = designs(world).change("1", { name: "Winter", version: 2, updatedBy: "2" });
  const save = async () => press("Save design", await findDialog());
  await press("Save design");
  await save();
  await screen.findByText(/Tobias Okafor changed this design/);
  await press("Keep my changes");
  await save();
  await screen.findByText("Design saved.");
  expect(row.name).toBe("Winter");
  expect(JSON.stringify(row.design_document)).toContain("Your heading");
});

it("starts a design from the basics, and doesn't save a link that may not be used", async () => {
  const { user, sent } = await openScreen(`${LIST}/new`);
  await press("Start with the basics");
  // The query returns elements in document order, so this checks the order of the blocks as well
  // as their names.
  const names = [...document.querySelectorAll("[data-designer-block]")].map((each) => each.getAttribute("aria-label"));
  expect(names).toEqual(["Picture", "Message area", "Footer: {brand_name}"]);

  await fill({ Name: "Summer" });
  await press("Add Button");
  await fill({ "Button link": "javascript:alert(1)" });
  await press("Save design");
  await screen.findByText("This link can't be used in an email. Enter a web address.", { selector: "[role=alert] *" });
  // Nothing was posted, so the link was stopped before the request and not by the server's answer.
  expect(sent("POST /api/brands/10/messaging/designs")).toEqual([]);

  await press("Add a ready-made link");
  await user.click(await screen.findByRole("menuitem", { name: /Event page link/ }));
  await press("Save design");
  await card("Summer");
});

it("keeps the last preview when a newer one fails", async () => {
  const { failNext } = await openScreen(`${LIST}/1`);
  await press("Add Heading");
  await press("Preview");
  const shown = async () => (await screen.findByTitle("Email preview")).getAttribute("srcdoc");
  expect(await shown()).toContain("Your heading");
  // Undo asks for a new preview, which fails, so the frame must go on showing the heading that the
  // design no longer has. Only after "Try again" does it disappear.
  failNext("POST /api/brands/10/messaging/render", { times: 2 });
  await press("Undo");
  await screen.findByText(/It shows an earlier version/);
  expect(await shown()).toContain("Your heading");
  await press("Try again");
  await waitFor(async () => expect(await shown()).not.toContain("Your heading"));
});
