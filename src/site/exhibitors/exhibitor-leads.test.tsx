/*
 * Tests the rating words and the leads screens. The first two blocks call the word functions
 * directly. The others open the page by its address, act on it by its visible labels, and check
 * what is shown, which requests were sent or what the local API's records in `world` hold
 * afterwards.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { exhibitors } from "../../../local-api/site/exhibitors.ts";
import { boothStaff, leads } from "../../../local-api/site/leads.ts";
import { links } from "../../../local-api/portals/links.ts";
import { checkRatings, startingRatings } from "../leads";

const LEADS = "/event/108/management/exhibitors?view=leads";
const PATCH = "PATCH /api/event/108/exhibitor-leads";

// Spaces are trimmed and runs of them shortened, and blank entries are dropped. Duplicates are
// found whatever their case, and 25 characters are too many. The cleaned words come back even when
// there is a problem.
test.each([
  [["  very   hot ", "", "Cold"], { words: ["very hot", "Cold"], problem: undefined }],
  [["", " "], { words: [], problem: "empty" }],
  [["Hot", "hot"], { words: ["Hot", "hot"], problem: "duplicate" }],
  [["x".repeat(25)], { words: ["x".repeat(25)], problem: "too_long" }],
])("%j are checked before they are saved", (words, checked) => expect(checkRatings(words)).toEqual(checked));

test("an exhibitor's own words win over the usual ones", () => {
  expect(startingRatings(["A"], ["Hot", "Cold"])).toEqual(["A"]);
  expect(startingRatings([], ["Hot", "Cold"])).toEqual(["Hot", "Cold"]);
});

test("the set-up sends what has changed, and nothing when nothing has", async () => {
  const { sent, world } = await openScreen(`${LEADS}&exhibitor=1`);
  await press("Lead setup");
  await press("Save", await findDialog());
  // Saving an untouched form must send nothing at all, not an empty change.
  expect(sent(PATCH)).toEqual([]);

  await press("Lead setup");
  const dialog = await findDialog();
  // "Cold" is already the third word, so the form has to refuse this before it sends anything.
  await fill({ "Word 1": "Cold" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText("Use each word only once.");
  await fill({ "Word 1": "Buys now" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Saved.");
  // Exactly one request: neither the untouched form nor the refused one added to it. The link and
  // the team are left out because they haven't changed.
  expect(sent(PATCH)).toEqual([{ ratings: ["Buys now", "Warm", "Cold"], expected_version: 1 }]);
  expect(exhibitors(world).find("1")!.ratings).toEqual(["Buys now", "Warm", "Cold"]);
});

test("booth staff get a link of their own, which stops when they are removed", async () => {
  const { world } = await openScreen(`${LEADS}&exhibitor=1`);
  await press("Add stand staff");
  const dialog = await findDialog();
  // The email is left out at first, to see that the form stays open and asks for it.
  await fill({ Name: "Nell Okoro" }, dialog);
  await press("Add", dialog);
  await within(dialog).findByText("Enter a valid email address.");
  await fill({ Email: "nell@quayside.example" }, dialog);
  await press("Add", dialog);
  const made = await screen.findByRole("dialog", { name: /Nell Okoro/ });
  within(made).getByText(/\/desk\//);
  await press("Done", made);
  const staff = boothStaff(world).all(({ name }) => name === "Nell Okoro")[0]!;
  // The link hangs on the person's desk link rather than on the staff record, and `subjectId` is
  // text, hence the conversion.
  const link = links(world).all(
    ({ subjectId, kind }) => kind === "desk" && subjectId === String(staff.desk_link_id),
  )[0]!;
  expect(link.stoppedAt).toBeNull();

  await press(/More actions.*Nell Okoro/);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Remove" }), { delay: null });
  await press("Remove", await findDialog());
  await screen.findByText("Removed, and their link is stopped");
  expect(link.stoppedAt).not.toBeNull();
});

test("a new link to an exhibitor's page asks before the old one stops", async () => {
  const { world } = await openScreen(`${LEADS}&exhibitor=1`);
  // Counts afresh at each call, leaving out links that have been stopped.
  const working = () => links(world).all(({ kind, stoppedAt }) => kind === "organisation" && !stoppedAt).length;
  // The starting data may have working links already, so the checks below are relative to this
  // number.
  const before = working();
  await press("Make their own page");
  await screen.findByText(/\/organisation\//);
  expect(working()).toBe(before + 1);
  await press("Make their own page");
  await screen.findByText("Make a new link to their page?");
  // The question is still unanswered, so the count stays where the first link put it.
  expect(working()).toBe(before + 1);
});

test("a visitor who withdraws is no longer reachable", async () => {
  const { world } = await openScreen(`${LEADS}&exhibitor=1`);
  // The address has to be seen first; otherwise its absence at the end could just mean that the
  // leads hadn't loaded.
  await screen.findByText(/petra@/);
  await press(/More actions.*Petra Novak/);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Stop contact" }), { delay: null });
  const dialog = await findDialog();
  await fill({ Reason: "They asked us to" }, dialog);
  await press("Stop contact", dialog);
  await screen.findByText("They are no longer contacted");
  expect(screen.queryByText(/petra@/)).toBeNull();
  expect(leads(world).find("1")!.contact).toBe("withdrawn");
});

test("the download has email addresses only when asked, and none of those who declined", async () => {
  // Catches the file on its way to the browser's download, so that its text can be read.
  const save = vi.spyOn(URL, "createObjectURL").mockReturnValue("blob:leads");
  await openScreen(`${LEADS}&exhibitor=1`);
  // Both rounds share one spy, so its calls add up to 1 and then 2, and the last call holds the
  // current round's file.
  for (const withContact of [false, true]) {
    await press("Download leads");
    const dialog = await findDialog();
    if (withContact) await userEvent.click(within(dialog).getByRole("checkbox"), { delay: null });
    await press("Download leads", dialog);
    await waitFor(() => expect(save).toHaveBeenCalledTimes(withContact ? 2 : 1));
    const file = await (save.mock.lastCall![0] as Blob).text();
    expect(file).toContain("Iona Sharp");
    expect(file.includes("petra@")).toBe(withContact);
    // Iona Sharp is in both files by name, but her address is in neither, even when addresses are
    // asked for.
    expect(file).not.toContain("iona@");
    // The one dialog left is the drawer. The form has to be gone before the next round looks for a
    // dialog again.
    await waitFor(() => expect(screen.getAllByRole("dialog")).toHaveLength(1));
  }
  save.mockRestore();
});

test("the address opens an exhibitor only by its number", async () => {
  await openScreen(`${LEADS}&exhibitor=-1`);
  // Once the list is there the page has loaded, so a missing dialog means that "-1" was turned
  // down.
  await screen.findByText("Loomcraft Tents");
  expect(screen.queryByRole("dialog")).toBeNull();
});
