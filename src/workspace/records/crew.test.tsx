/*
 * Runs the crew section against the local API: importing a CSV list, editing, adding and removing
 * a member, and opening their notes. Each test opens the screen, acts on it as a user would, and
 * then checks both the text shown and what the world holds. Where a test needs special data it
 * prepares a World first and passes it in, so that the screen loads with it.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { crew } from "../../../local-api/people/crew.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { noteAbout } from "../../../local-api/workspace/notes.ts";
import { World } from "../../../local-api/world.ts";

const SECTION = "/event/101/management/crew";

test("a downloaded crew list that was edited changes who is there, adds the others whole, and keeps who was deleted", async () => {
  const { world, sent } = await openScreen(SECTION);
  // Taken before the import, so the list serves for the export and later as the count to compare
  // with.
  const ids = crew(world)
    .all(({ eventId }) => eventId === "101")
    .map(({ id }) => id);
  const file = await signIn(USERS.owner, world).post("event/101/workspace/exports", {
    list: "crew",
    ids,
    include_sensitive: true,
  });
  // One role is altered and one whole row is cut, with its line break, so the file holds one
  // change and lacks one person.
  const text = String(file.body)
    .replace("Stage manager", "Stage boss")
    .replace(/^Yusuf Karim.*\r\n/m, "");
  // Zoë's last cell has a comma, a line break and doubled quotes inside quotes; Ida and Ben have
  // nothing but a name.
  const added = 'Zoë Ström,Rigger,zoe@rig.example,,,,"By van,\r\nwith ""Bo"""\r\nIda,,,,,,\r\nBen,,,,,,';
  await press("Import CSV");
  await chooseFile("crew.csv", `\uFEFF${text}\r\n${added}`);
  const dialog = await screen.findByRole("dialog", { name: "Import finished" });
  // One changed, six the same and one missing make up the eight who were exported; the three added
  // come on top.
  expect(dialog.textContent).toContain("3Added1Changed6Already up to date1Not in the file, kept");
  within(dialog).getByText(/^New: Zoë Ström, Ida and Ben\. Not in the file, kept: Yusuf Karim\. If only the name/);
  // The members who are already up to date cause no request.
  expect(sent("PATCH /api/event/101/crew")).toHaveLength(1);
  expect(crew(world).all(({ eventId }) => eventId === "101")).toHaveLength(ids.length + 3);
  const [zoe] = crew(world).all(({ name }) => name === "Zoë Ström");
  // The line break inside the cell arrives as a plain \n, and the doubled quotes as single ones.
  expect(zoe).toMatchObject({ transport_notes: 'By van,\nwith "Bo"' });
  // Changing the role leaves the place to stay as it was.
  expect(crew(world).find("1")).toMatchObject({ role: "Stage boss", accommodation_id: 1 });
});

test("whoever leaves during an import is asked first, and reads how it ends if they stay", async () => {
  const { hold, user } = await openScreen(SECTION);
  await press("Import CSV");
  // Set before the file is chosen, so that the import is still waiting for its first answer while
  // the test tries to leave.
  const release = hold("POST /api/event/101/crew");
  await chooseFile("crew.csv", "Name\nIda");
  // dispatchEvent returns false once a listener has called preventDefault, which is how a page has
  // the browser ask before it closes.
  await waitFor(() => expect(dispatchEvent(new Event("beforeunload", { cancelable: true }))).toBe(false));
  await user.keyboard("{Escape}");
  // The open dialog hides the page behind it from the accessibility tree, so the link is found
  // only with `hidden`.
  await user.click(screen.getByRole("link", { name: "Today", hidden: true }));
  await press("Stay", await screen.findByRole("dialog", { name: "The list is still being imported" }));
  release();
  await screen.findByRole("dialog", { name: "Import finished" });
});

test("rows that the server refuses are named, and only they are tried again", async () => {
  const { world, failNext } = await openScreen(SECTION);
  await press("Import CSV");
  // The refusal hits Ida, who is sent first. The heading is row 1 of the file, which makes her row
  // 2.
  failNext("POST /api/event/101/crew", { status: 403 });
  await chooseFile("crew.csv", "Name\nIda\nBen\n");
  const dialog = await screen.findByRole("dialog", { name: "Import finished" });
  await within(dialog).findByText(/^Row 2, Ida: You don't have permission/);
  await press("Try 1 row again", dialog);
  // The counts include the first attempt: Ben from then and Ida from the retry make two.
  await waitFor(() => expect(dialog.textContent).toContain("2Added0Changed0Already up to dateDone"));
  // Two records in all show that Ben was not sent a second time.
  expect(crew(world).all(({ name }) => ["Ida", "Ben"].includes(name))).toHaveLength(2);
});

test("the days of a crew from abroad are read as those around the event", async () => {
  const world = new World();
  world.events.change("101", { startDate: "2027-07-04 20:00:00", endDate: "2027-07-04 23:00:00" });
  await openScreen(SECTION, { world });
  await press("Import CSV");
  // 7/2/2027 could be 7 February or 2 July. With the event on 4 July, the reading with the month
  // first puts both days next to it.
  await chooseFile("crew.csv", "Name,Check-in date,Check-out date\nHank,7/2/2027,7/5/2027\n");
  await screen.findByRole("dialog", { name: "Import finished" });
  const [hank] = crew(world).all(({ name }) => name === "Hank");
  expect(hank).toMatchObject({ check_in_date: "2027-07-02", check_out_date: "2027-07-05" });
});

test("whoever corrects a crew member's address reads that links sent to the old one stop", async () => {
  const { world, user } = await openScreen(SECTION);
  const { name, email } = crew(world).find("1")!;
  await user.click(await screen.findByText(name));
  // Only the address changes and the name stays, which is the case in which the form warns about
  // the old links.
  await fill({ Email: "new@crew.example" }, await findDialog());
  await screen.findByText(`Links sent to ${email} stop working. Send a new one after you save.`);
});

test("somebody joins the crew with their stay, and leaves it", async () => {
  const world = new World();
  // The country decides how a local phone number is read: 030 123456 loses its leading 0 and
  // becomes +4930123456.
  world.events.find("101")!.venue!.country = "Germany";
  const { user } = await openScreen(SECTION, { world });
  await press("Add crew member");
  await fill({ Name: "Ida Holm", Role: "Rigger", Phone: "030 123456" }, await findDialog());
  await choose("Where they stay", "Mooring House Hotel", await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Crew member added");
  expect(crew(world).all(({ name }) => name === "Ida Holm")).toMatchObject([{ phone: "+4930123456" }]);
  const row = await screen.findByRole("row", { name: /Ida Holm.*Rigger.*Mooring House Hotel/ });
  await press(/actions/i, row);
  await user.click(await screen.findByRole("menuitem", { name: "Remove crew member" }));
  // The menu item and the button that confirms share their text, so the press is limited to the
  // dialog.
  await press("Remove crew member", await findDialog());
  await screen.findByText("Crew member removed");
  expect(crew(world).all(({ name }) => name === "Ida Holm")).toEqual([]);
});

test("the notes about a crew member, such as what else they answered on a form, open from their row", async () => {
  const world = new World();
  const { id, name } = crew(world).all(({ eventId }) => eventId === "101")[0]!;
  noteAbout(world, "101", ["crew", id], "Any access needs?: A ramp");
  const { user } = await openScreen(SECTION, { world });
  await press(/actions/i, await rowOf(name));
  await user.click(await screen.findByRole("menuitem", { name: "Notes" }));
  await within(await screen.findByRole("dialog", { name })).findByText("Any access needs?: A ramp");
});
