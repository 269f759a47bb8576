/*
 * Checks how stages are added, edited and deleted on their own screen, and how typed colours are
 * read. The colour table calls normalizeStageColor directly; the other tests go through the dialog
 * and then look at the request sent or at the stored stage.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { programmingItems } from "../../../local-api/artists/programme.ts";
import { stages } from "../../../local-api/artists/stages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { normalizeStageColor } from "./stage-colors";

const STAGES = "/event/101/management/stages";

test.each([
  ["#BBBFF4", "#bbbff4"],
  ["1a2b3c", "#1a2b3c"],
  ["#12", undefined],
  ["#12345", undefined],
])("the typed colour %s is %s", (typed, color) => expect(normalizeStageColor(typed)).toBe(color));

test("a new stage needs a name and room for somebody, and has a colour of its own", async () => {
  const { sent } = await openScreen(STAGES);
  await press("Add stage");
  const dialog = await findDialog();
  // Both values are filled in and still wrong: a name of spaces counts as empty, and a capacity
  // starts at 1.
  await fill({ Name: "   ", Capacity: "0" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText("Required");
  within(dialog).getByText(/at least 1/);
  await fill({ Name: "Foyer", Capacity: "60" }, dialog);
  await press("Save", dialog);
  await screen.findByRole("row", { name: /Foyer/ });
  // The test never touches the colour, so the stage gets one by itself, here the first of
  // STAGE_PALETTE.
  expect(sent("POST /api/event/101/stages")).toMatchObject([{ name: "Foyer", capacity: 60, color: "#bbbff4" }]);
});

test("a colour is picked or typed, and half a colour is none", async () => {
  const { user, sent } = await openScreen(STAGES);
  await user.click(await screen.findByText("Quay Room"));
  const dialog = await findDialog();
  await press("Colour", dialog);
  await press("Use stage colour #b06ae0");
  await press("Colour", dialog);
  const typed = await screen.findByLabelText<HTMLInputElement>(/custom stage colou?r/i);
  await user.clear(typed);
  // The space, "x" and "y" are dropped while typing, which leaves "#12". That is no whole colour,
  // so on leaving the field the last whole one returns.
  await user.type(typed, "#12 xy");
  expect(typed.value).toBe("#12");
  await user.tab();
  expect(typed.value).toBe("#b06ae0");
  await user.clear(typed);
  // Cleaning drops the leading space and cuts the rest to seven characters, "#1A2B3C", which is
  // saved in lower case.
  await user.paste(" #1A2B3Cff");
  await press("Save", dialog);
  await waitFor(() => expect(sent("PATCH /api/event/101/stages")).toMatchObject([{ color: "#1a2b3c" }]));
});

test("a stage keeps its opening hours and changeover, which can be emptied again", async () => {
  const { user, world } = await openScreen(STAGES);
  const stored = () => stages(world).find("2");
  async function edit(texts: Record<string, string>) {
    await user.click(await screen.findByText("Quay Room"));
    const dialog = await findDialog();
    // Running order is pressed only while no opening hour is stored. On the second edit its fields
    // have to be within reach without that.
    if (!stored()?.opens_at) await press("Running order", dialog);
    await fill(texts, dialog);
    await press("Save", dialog);
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  }
  await edit({ "Shortest changeover in minutes": "20", "Opens at": "18:30" });
  expect(stored()).toMatchObject({ min_changeover_minutes: 20, opens_at: "18:30", closes_at: null });
  // Emptied fields must be stored as null, not as an empty text or 0.
  await edit({ "Shortest changeover in minutes": "", "Opens at": "" });
  expect(stored()).toMatchObject({ min_changeover_minutes: null, opens_at: null });
});

test("deleting a stage asks first, and keeps its performances", async () => {
  const { user, world } = await openScreen(STAGES);
  await user.click(await screen.findByText("Boiler Room"));
  await press("Delete stage", await findDialog());
  await press("Delete stage", await screen.findByRole("dialog", { name: "Delete stage?" }));
  await waitFor(() => expect(screen.queryByText("Boiler Room")).toBeNull());
  // Found by its description, because the stage it stood on is what it loses.
  const lateSet = () => programmingItems(world).all(({ description }) => description === "Late set");
  await waitFor(() => expect(lateSet()).toMatchObject([{ venue_id: null }]));
});

test("the crew sees the stages and can't change them", async () => {
  // Clicking a row opens the dialog for those who may edit; for the crew it must do nothing.
  const { user } = await openScreen(STAGES, { as: USERS.crew });
  await user.click(await screen.findByText("Main Hall"));
  expect(screen.queryByRole("dialog")).toBeNull();
  expect(screen.queryByRole("button", { name: /add stage|actions/i })).toBeNull();
});
