/*
 * Drives an event's entry pass screen through its visible controls, then checks what the screen
 * shows and what the simulated local API stored, mailed or received. Each test opens its own
 * screen and takes from it the handles it needs, among them `world`, which holds the records and
 * the clock behind that screen. Two tests change passes through `world` while a dialog is open, as
 * a colleague at work elsewhere would. They then expect a notice of the change and no request.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { lastMessageTo } from "../../../../local-api/outside/messages.ts";
import { entryPasses } from "../../../../local-api/tickets/passes/entry-passes.ts";

test("an event's first pass type leads to 500 passes from a file, and all are sent", async () => {
  const { user, world } = await openScreen("/event/102/passes");
  await press("Create new entry pass type");
  await fill({ Name: "Tour season" }, await findDialog());
  await press("Create Pass Type", await findDialog());

  await press("Create New Pass");
  const dialog = await findDialog();
  await user.click(screen.getByText("Upload Recipients"));
  // Submitted without recipients first: the form has to refuse and stay open, because the same
  // `dialog` is submitted again after the import.
  await press("Create", dialog);
  await screen.findByText("Please import at least one recipient");
  await press("Add from CSV");
  await chooseFile("fans.csv", Array.from({ length: 500 }, (_, at) => `Fan,No ${at},fan${at}@post.example`).join("\n"));
  await press("OK");
  await screen.findByText("Loaded 500");
  await press("Create", dialog);

  await press("Send All");
  await screen.findByText(/500 people get an email/);
  await press("Send", await findDialog());
  await screen.findByText("Successfully sent!");
  expect(entryPasses(world).all(({ eventId }) => eventId === "102")).toHaveLength(500);
  expect(lastMessageTo(world, "fan499@post.example")?.text).toContain("Tour season");
});

test("a typed recipient is checked, and stays in the form when the issue fails", async () => {
  const { failNext, sent } = await openScreen("/event/101/passes");
  await press("Create New Pass");
  const dialog = await findDialog();
  await fill({ "First name": "Ann", Email: "ann@" }, dialog);
  await press("Create", dialog);
  await screen.findByText("Please enter a valid email address.");
  // The two empty required fields are the last name and the pass type.
  expect(within(dialog).getAllByText("Required")).toHaveLength(2);

  await fill({ "Last name": "Lee", Email: "ann@post.example" }, dialog);
  await choose("Type", "Winter season", dialog);
  // Only the next request fails, so the second "Create" goes through with the values still in the
  // form, without retyping.
  failNext("POST /api/event/101/entrypasses", { status: 422, message: "Not today" });
  await press("Create", dialog);
  await screen.findByText("Not today");
  await press("Create", dialog);
  await screen.findByText("Ann Lee");
  // Index 1 is the second attempt; the refused one is counted too, at index 0.
  expect(sent("POST /api/event/101/entrypasses")[1]).toMatchObject({ data: { attributes: { entrypassTypeId: "2" } } });
});

test("passes that a colleague has just sent don't go out again unread", async () => {
  const { world, sent } = await openScreen("/event/101/passes");
  await press("Send All");
  // Changed after "Send All" was pressed, so the question on screen still rests on the passes as
  // they were before.
  for (const pass of entryPasses(world).all(({ eventId }) => eventId === "101"))
    pass.sentAt = world.now().toISOString();
  await press("Send", await findDialog());
  await screen.findByText(/^This has changed since/);
  expect(sent("send-all")).toEqual([]);
  // Asking again starts from the changed passes, so this time the sending is accepted.
  await press("Send All");
  await press("Send", await findDialog());
  await screen.findByText("Successfully sent!");
});

test("a pass that a colleague has just sent isn't deleted as one that nobody has", async () => {
  const { user, world, sent } = await openScreen("/event/101/passes");
  await press(/^More actions/, await rowOf("Kwame Boateng"));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  const [pass] = entryPasses(world).all(({ firstName }) => firstName === "Kwame");
  // The menu item was chosen while the pass was still unsent, and the deletion is confirmed only
  // after this change.
  entryPasses(world).change(pass!.id, { sentAt: world.now().toISOString() });
  await press("Delete", await findDialog());
  await screen.findByText(/^This has changed since/);
  expect(sent("DELETE")).toEqual([]);
});

test("whoever gives a sent pass to somebody else reads that its former holder may still get in", async () => {
  const { user, world } = await openScreen("/event/101/passes");
  const [pass] = entryPasses(world).all(({ sentAt }) => !!sentAt);
  await press(/^More actions/, await rowOf(pass!.email));
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const notice = `${pass!.email} may still get in with this pass. To prevent that, delete it and issue a new one.`;
  await fill({ Email: "ann@post.example" }, await findDialog());
  // With only the address changed, the edit counts as a correction; the notice needs a different
  // name as well.
  expect(screen.queryByText(notice)).toBeNull();
  await fill({ "Last name": "Lee" }, await findDialog());
  screen.getByText(notice);
});
