/*
 * Checks an event's notes page as platform staff: creating a note after a refusal, and how paging
 * and search work together.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { eventNotes } from "../../../local-api/events/notes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

const as = USERS.platformStaff;

test("a new note is listed, and a refusal stands beside its field", async () => {
  const { failNext } = await openScreen("/event/102/notes", { as });
  await screen.findByText("No notes have been added yet.");
  await press("Create Note");
  const dialog = await findDialog();
  await fill({ Note: "Curfew at 11" }, dialog);
  // Refuses one request only; the second press sends the same text without retyping and succeeds.
  failNext("POST /api/events/102/notes", { status: 422, fields: { note: "Too long" } });
  await press("Create Note", dialog);
  await screen.findByText("Too long");
  await press("Create Note", dialog);
  // The span selector keeps the text in the dialog's field from counting as the listed note.
  await screen.findByText("Curfew at 11", { selector: "span" });
});

test("a page past the end becomes the last one, and a search starts at the first", async () => {
  const world = new World();
  const first = eventNotes(world).find("1")!;
  // Adds "Gate 2" to "Gate 25", copies of note 1 with their own id and text, so the notes fill
  // more than one page while page 9 still lies past the end.
  for (let n = 2; n <= 25; n += 1) eventNotes(world).add({ ...first, id: String(n), note: `Gate ${n}` });
  const { user } = await openScreen("/event/101/notes?page=9", { as, world });
  await screen.findByText(/The balcony/);
  expect(screen.queryByText("Gate 25")).toBeNull();
  await user.type(screen.getByRole("searchbox"), "gate 25");
  await screen.findByText("Gate 25");
  expect(screen.queryByText(/The balcony/)).toBeNull();
});
