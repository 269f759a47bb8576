/*
 * Checks the support notes in two ways: through the screen, where a staff member adds a note and
 * deletes it, and straight through the API, where the rights have to hold without any screen. Both
 * rely on brand 10 starting out with a note by somebody else.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

test("a note is written in spite of a failure, and only one's own can be changed", async () => {
  const { user, failNext } = await openScreen("/brand/10/notes", { as: USERS.platformStaff });
  await screen.findByText("Owen Clarke");
  // The list holds only another person's note so far, so no row may offer a menu.
  expect(screen.queryByRole("button", { name: /actions/i })).toBeNull();

  await press("Create Note");
  const dialog = await findDialog();
  await fill({ Note: "Called about fees" }, dialog);
  // Only the next POST fails. The first press ends in an alert, and the second, in the same dialog
  // and without typing again, goes through.
  failNext("POST /api/brand/10/note", { status: 500 });
  await press("Create Note", dialog);
  await within(dialog).findByRole("alert");
  await press("Create Note", dialog);

  // `findByRole` rejects when several elements match, so this also proves that just one row, the
  // new note's, has a menu.
  await user.click(await screen.findByRole("button", { name: /actions/i }));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Delete Note", await findDialog());
  await waitFor(() => expect(screen.queryByText("Called about fees")).toBeNull());
});

test("the server keeps a note from all but its author", async () => {
  const api = signIn(USERS.platformStaff);
  expect((await api.put("brand/10/note/1", { note: "Mine" })).status).toBe(403);
  expect((await api.delete("brand/10/note/1")).status).toBe(403);
  expect((await api.as(USERS.owner).get("brand/10/notes")).status).toBe(403);
  // The request that was refused above succeeds for the author, which shows that the 403 depends
  // on who asks, not on the path or the body.
  expect((await api.as(USERS.platformSupport).put("brand/10/note/1", { note: "Mine" })).status).toBe(200);
});
