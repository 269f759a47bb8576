/*
 * Tests lost property from the public page through to the management screen, mostly by driving the
 * real screens against a local API whose `World` holds the records. What a person reads is checked
 * on screen, and what was stored is checked in the world. A few tests leave the screen out and
 * call the API or a single function, where the rule itself is what counts.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { incidents } from "../../../local-api/people/incidents.ts";
import { foundItems, lostReports } from "../../../local-api/site/lost-property/lost-property-routes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { isReadyToGo } from "./lost-property";

const SECTION = "/event/101/management/lost-property";

test("anybody reports what they lost, and is told how it will be found again", async () => {
  const { world, failNext } = await openScreen("/lost-property/winter-lights", { as: "visitor" });
  // Sent without any way to reach the visitor, then with a malformed address: each is refused with
  // its own message, and what was typed before stays.
  await fill({ "What did you lose?": "Red woollen scarf" });
  await press("Send report");
  await screen.findByText("Enter your email or phone so the team can reach you.");
  await fill({ "Your email": "iris" });
  await press("Send report");
  await screen.findByText("Check the email address.");
  await fill({ "Your email": "iris@post.example" });
  // The report is stored but its answer is lost, so the page can't know whether it arrived.
  failNext("/reports", { status: 0, isCarriedOut: true });
  await press("Send report");
  await screen.findByText(/it counts only once/);
  // A changed name makes this a different report from the one already stored. It is neither added
  // nor taken for the same: the visitor is told that a report is there.
  await fill({ "Your name": "Iris" });
  await press("Send report");
  await screen.findByText(/^We already have your report/);
  // Back to exactly what was sent first, so sending it again gives the reference of the stored
  // report.
  await fill({ "Your name": "" });
  await press("Send report");
  await screen.findByText(/Your reference is L-003\./);
  // An array in `toMatchObject` has to match in length too, so this also shows that the repeated
  // sends left one L-003.
  expect(lostReports(world).all(({ reference }) => reference === "L-003")).toMatchObject([
    { description: "Red woollen scarf", contact_email: "iris@post.example", source: "public", eventId: "101" },
  ]);

  // Copied before the page is opened a second time and put back by `before`, which stands in for a
  // reload in the same tab.
  const stored = Object.entries({ ...sessionStorage });
  await openScreen("/lost-property/winter-lights", {
    as: "visitor",
    world,
    before: () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value)),
  });
  await screen.findByText(/Your reference is L-003\./);
  // The reference outlives the reload, but the form is blank, so the old report isn't sent again
  // by mistake.
  expect(screen.getByLabelText("What did you lose?")).toHaveProperty("value", "");
});

test("a report that is answered without a reference has arrived", async () => {
  // The write succeeds with an empty answer. The page then has to give thanks without a reference
  // rather than report a failure.
  await openScreen("/lost-property/winter-lights", { as: "visitor", answersWritesEmpty: true });
  await fill({ "What did you lose?": "Red woollen scarf", "Your email": "iris@post.example" });
  await press("Send report");
  await screen.findByText("Thank you, we have your report");
});

test("a page that takes no reports says so", async () => {
  await openScreen("/lost-property/closed", { as: "visitor" });
  await screen.findByText("This page is not open");
});

test("a photo that fails doesn't log the thing twice, and can be sent again", async () => {
  const { world, failNext } = await openScreen(SECTION);
  await press("Log a found item");
  await fill({ "Describe it": "Green umbrella" }, await findDialog());
  await chooseFile("umbrella.jpg", "picture");
  // Fails the photo and not the item, whose own request goes to another path.
  failNext("POST /api/event/101/lost-property/found/1001/photo", { status: 503 });
  await press("Log item", await findDialog());
  // The drawer has opened by itself after the failed upload, with the thing already logged.
  await screen.findByText("F-003 · Green umbrella");
  await screen.findByText("The photo did not upload. Try again.");
  // The second try is made from the drawer, not from the form.
  await chooseFile("umbrella.jpg", "picture");
  await screen.findByAltText("Photo of F-003");
  expect(foundItems(world).all(({ description }) => description === "Green umbrella")).toHaveLength(1);
});

test.each(["found", "lost"])("what was %s is found by its reference as it is read out", async (view) => {
  const { user } = await openScreen(`${SECTION}?view=${view}`);
  const sign = view === "found" ? "F" : "L";
  // Typed without the hyphen: `F001` or `L001`.
  await user.type(await screen.findByRole("searchbox"), `${sign}001`);
  // Waits for the other row to go, because the wanted row is there before the search has worked
  // and would prove nothing.
  await waitFor(() => expect(screen.queryByText(new RegExp(`^${sign}-002`))).toBeNull());
  screen.getByText(new RegExp(`^${sign}-001`));
});

test("a match tells the owner, and what they collect closes their report", async () => {
  const { user, world } = await openScreen(`${SECTION}?view=matches`);
  // The card gives its reasons for the pair: shared words, the same category and a place in
  // common.
  await screen.findByText(/both mention .*wallet.*; same kind of thing: wallet or purse; both near “Loading bay”/);
  await press("It's a match");
  await screen.findByText("Matched. Orin drafted an email telling the owner; approve it in Today.");
  await user.click(screen.getByRole("tab", { name: "Found items" }));
  await user.click(await screen.findByText(/Black leather wallet/));
  await press("Hand it back", await findDialog());
  const dialog = await screen.findByRole("dialog", { name: "Hand back F-001" });
  // The confirmed match shows up as a warning in the dialog for handing back.
  await within(dialog).findByText(/^Reported lost: L-001 · .* · Yusuf Karim$/);
  // A first try without a name is refused, and the dialog stays open for the second.
  await press("Hand it back", dialog);
  await within(dialog).findByText("Enter the name of the person collecting it.");
  await fill({ "Who is collecting it?": "Yusuf Karim" }, dialog);
  await press("Hand it back", dialog);
  await waitFor(() => expect(foundItems(world).find("1")?.status).toBe("returned"));
  // Nobody closed the report by hand: handing back its matched thing did that.
  expect(lostReports(world).find("1")?.status).toBe("closed");
});

test("a report goes with the item that was found for it: handed back, taken back, thrown away", async () => {
  const { world, post } = signIn();
  const lost = "event/101/lost-property";
  await post(`${lost}/matches/confirm`, { found_id: 1, report_id: 1 });
  // Carries out an action on found thing 1 and then reads report 1 afresh, to see what the action
  // did to it.
  const after = async (action: string, body = {}) => {
    await post(`${lost}/found/1/${action}`, body);
    return lostReports(world).find("1");
  };
  // The order counts, as each step starts from what the last one left. Handing back closes the
  // report, reopening the thing restores the match, and disposing of it frees the report to be
  // matched with something else.
  expect(await after("return", { claimant_name: "Yusuf" })).toMatchObject({ status: "closed" });
  expect(await after("reopen")).toMatchObject({ status: "matched", found_item_id: 1 });
  expect(await after("dispose", { method: "Recycled" })).toMatchObject({ status: "open", found_item_id: null });
});

test("a pair that was no match is shown again once one of the two is described otherwise", async () => {
  const { get, post, patch } = signIn();
  const lost = "event/101/lost-property";
  // A pair's id is the found thing's id and the report's id with a slash between, so `1/1` is
  // found thing 1 with report 1.
  const pairs = async () => (await get(`${lost}/matches`)).data.map(({ id }: { id: string }) => id);
  await post(`${lost}/matches/dismiss`, { found_id: 1, report_id: 1 });
  expect(await pairs()).not.toContain("1/1");
  // The dismissal held for the old description; a new one makes the pair worth another look.
  await patch(`${lost}/lost/1`, { description: "Black leather wallet with a brass zip" });
  expect(await pairs()).toContain("1/1");
});

test("a thing whose owner a colleague has just found isn't given away unseen", async () => {
  const { world } = await openScreen(`${SECTION}?found=1`);
  await press("Record as gone", await findDialog());
  // Opened before the match exists, so at this point the dialog knows of no owner.
  const dialog = await screen.findByRole("dialog", { name: "Record 1 item as gone" });
  await fill({ "What happened to it?": "Given to charity" }, dialog);
  // A second user in the same world, working while the dialog is open.
  await signIn(USERS.admin, world).post("event/101/lost-property/matches/confirm", { found_id: 1, report_id: 1 });
  // Makes the screen load again, so that the new match reaches the open dialog.
  await queryClient.invalidateQueries();
  await within(dialog).findByText(/^Reported lost: L-001/);
  // The reports the form rests on have changed since it was opened, so this submit is refused and
  // the thing is still held afterwards.
  await press("Record as gone", dialog);
  await within(dialog).findByText(/^This has changed since/);
  expect(foundItems(world).find("1")?.status).toBe("held");
});

test("days being typed outlive the switch of the public page", async () => {
  const { user } = await openScreen(`${SECTION}?view=settings`);
  const days = await screen.findByLabelText(/Keep found items for/);
  await user.clear(days);
  // One more than the field's maximum of 365, so saving must not go through.
  await user.type(days, "366");
  await press("Save");
  expect(screen.queryByText("Saved.")).toBeNull();
  await user.clear(days);
  await user.type(days, "30");
  await user.click(screen.getByLabelText(/Report something lost/));
  // The link goes away when the switched-off setting has come back, so from here on the panel has
  // the newer version.
  await waitFor(() => expect(screen.queryByText("Copy link")).toBeNull());
  // The 30 hasn't been saved yet, and the reload of the settings hasn't overwritten it.
  expect(days).toHaveProperty("value", "30");
  await press("Save");
  await screen.findByText("Saved.");
});

test("an incident about lost property brings what it says", async () => {
  const world = new World();
  // Changes the stored incident in place before the screen opens, and takes its summary from the
  // same object.
  const { summary } = Object.assign(incidents(world).find("6")!, { category: "lost_property" });
  const { user } = await openScreen("/event/101/management/incidents", { world });
  await user.click(await screen.findByText(summary));
  await press("Take a lost report", await findDialog());
  await screen.findByText("This will be linked to the incident you came from.");
  const form = await findDialog();
  // The summary came along with the navigation and fills the description.
  expect(within(form).getByLabelText(/Describe it/)).toHaveProperty("value", summary);
  await choose("What kind of thing is it?", "Bag", form);
  await press("Save report", form);
  await screen.findByText("Report L-003 saved");
  // The incident's id travels through the address as text and is stored as the number 6.
  expect(lostReports(world).all(({ incident_id }) => incident_id === 6)).toMatchObject([{ category: "bag" }]);
});

// The two held cases lie a day to either side of the limit of 30, so the moments that pass during
// the test can't tip them. The third is old enough but already returned, which rules it out.
test.each<["held" | "returned", number, boolean]>([
  ["held", 31, true],
  ["held", 29, false],
  ["returned", 31, false],
])("a thing that is %s for %i days is ready to go: %s", (status, days, isReady) => {
  // Days are turned into milliseconds, 86,400,000 each, and counted back from now.
  const foundAt = new Date(Date.now() - days * 86_400_000).toISOString();
  expect(isReadyToGo({ status, foundAt }, 30)).toBe(isReady);
});
