/*
 * Drives the rewards, influencers and winners screens as a user would, against a local API whose
 * data lives in a World. A test may prepare that world before opening the screen, then acts
 * through labels and roles, and checks the visible text, the requests sent or the stored records.
 * Changing the world after the screen has opened plays a colleague's edit, and failNext plays a
 * request that goes wrong. Most saves are awaited through their toast before the store is read,
 * since the write is asynchronous.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import type { Network } from "@/test/network";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { DEFAULT_LADDER } from "../../../local-api/marketing/rewards/default-ladder.ts";
import { prizes } from "../../../local-api/marketing/rewards/records.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Finds a settings section by the accessible name of its form, waiting until it is there. Several
 * sections have a button called "Save changes", so presses must be scoped to one.
 */
const section = (name: string) => screen.findByRole("form", { name });

// Two sections are changed before either is saved, so a save that took in the whole page would
// show up.
test("a section saves alone, and leaves the drafts of the others", async () => {
  const { user, sent, world } = await openScreen("/event/103/rewards");
  await fill({ "Message people share": "Come along" }, await section("Sharing"));
  await user.click(screen.getByLabelText("More cash back for tier 1"));
  await press("Save changes", await section("Cash back"));
  await screen.findByText("Settings saved.");
  expect(world.events.find("103")).toMatchObject({ referralTier1Percentage: 25 });
  // The request itself is checked too: the other section's draft must not travel with it.
  expect(JSON.stringify(sent("PATCH /api/events/103"))).not.toContain("Come along");

  // Saving the second section now proves that its draft survived the first save and the refresh
  // after it.
  await press("Save changes", await section("Sharing"));
  await waitFor(() => expect(world.events.find("103")).toMatchObject({ referralShareMessage: "Come along" }));
});

test("the first change to a ladder that only the page knows stores all of it", async () => {
  const world = new World();
  const event = world.events.find("103")!;
  // With every ladder field null in the store, the values on screen can only be the page's
  // defaults.
  for (const name of Object.keys(DEFAULT_LADDER)) Object.assign(event, { [name]: null });
  const { user } = await openScreen("/event/103/rewards", { world });
  await user.click(within(await section("Cash back")).getByLabelText("More cash back for tier 1"));
  await press("Save changes", await section("Cash back"));
  await screen.findByText("Settings saved.");
  // The tier 3 percentage is taken out of the expected values; all other defaults must be stored
  // along with the one that changed.
  const { referralTier3Percentage: _fixed, ...ladder } = DEFAULT_LADDER;
  // The changed value is written after the spread, so 25 replaces the default for tier 1.
  expect(event).toMatchObject({ ...ladder, referralTier1Percentage: 25 });
});

// Each change is valid alone, and only the two together break the order. The check must therefore
// run again on the merged ladder.
test("two people's changes to a ladder don't put its tiers out of order", async () => {
  const { user, world } = await openScreen("/event/103/rewards");
  const ladder = await section("Cash back");
  await user.click(within(ladder).getByLabelText("More tickets for tier 1"));
  // The colleague lowers tier 2 to 4 while the draft raises tier 1 from 3 to 4, so both tiers
  // would need 4.
  Object.assign(world.events.find("103")!, { referralTier2Sales: 4 });
  await press("Save changes", ladder);
  await press("Keep my changes", ladder);
  await within(ladder).findByText(/^Each tier needs more tickets/);
  // Nothing of the refused save was stored: tier 1 is still 3, beside the colleague's 4.
  expect(world.events.find("103")).toMatchObject({ referralTier1Sales: 3, referralTier2Sales: 4 });
  // Raising tier 2 from 4 to 5 puts the tiers in order again, and the same draft can be saved.
  await user.click(within(ladder).getByLabelText("More tickets for tier 2"));
  await press("Save changes", ladder);
  await screen.findByText("Settings saved.");
  expect(world.events.find("103")).toMatchObject({ referralTier1Sales: 4, referralTier2Sales: 5 });
});

// The branding is stored as one object, so sending back the whole copy that the page loaded would
// undo the colleague's colour.
test("a new signature under the emails leaves the colour that a colleague has just chosen", async () => {
  const world = new World();
  const look = { accentColour: "#112233", backgroundColour: "#ffffff", textColour: "#000000", signOffName: "Mara" };
  const event = Object.assign(world.events.find("103")!, { rewardsEmailBranding: look });
  await openScreen("/event/103/rewards", { world });
  await fill({ "Signed by": "The hall" }, await section("Email look"));
  // Replaced after the page has loaded and the draft is typed, so the form still holds the old
  // accent colour.
  event.rewardsEmailBranding = { ...look, accentColour: "#445566" };
  await press("Save changes", await section("Email look"));
  await screen.findByText("Settings saved.");
  expect(event.rewardsEmailBranding).toMatchObject({ accentColour: "#445566", signOffName: "The hall" });
});

// The same event is opened by two roles; only the owner finds the ladder locked.
test.each([
  ["owner", true],
  ["platformClientAdmin", false],
] as const)("after sales the ladder is locked for %s: %s", async (who, isLocked) => {
  await openScreen("/event/101/rewards", { as: USERS[who] });
  const ladder = within(await section("Cash back"));
  // A locked ladder has no save button and gives a reason. Both are checked, as either could be
  // missing alone.
  expect(!ladder.queryByText("Save changes")).toBe(isLocked);
  expect(!!ladder.queryByText(/can't change now/)).toBe(isLocked);
});

// The stored flag says "disabled", so turning the links on means changing it from true to false.
test("turning on referral links names first what buyers then get back", async () => {
  const world = new World();
  const event = Object.assign(world.events.find("101")!, { flagDisableReferral: true });
  const { user } = await openScreen("/event/101/rewards", { world });
  const links = await section("Referral link");
  await user.click(within(links).getByRole("switch"));
  await press("Save changes", links);
  const question = await findDialog();
  within(question).getByText(/^You pay buyers back part of their ticket price .*20%.*100%/);
  // Still unchanged while the question is open: pressing save alone must not write.
  expect(event.flagDisableReferral).toBe(true);
  await press("Turn on", question);
  await screen.findByText("Settings saved.");
  expect(world.events.find("101")!.flagDisableReferral).toBe(false);
});

// The confirmation is carried out but its answer never arrives, so the screen has to find out by
// itself that the prizes were given.
test("a draw whose confirmation's answer is lost still ends as given", async () => {
  const { user, world, failNext } = await openScreen("/event/101/rewards?tab=prizes");
  await press("More actions: Drinks for two");
  await user.click(await screen.findByRole("menuitem", { name: "Draw winners" }));
  const dialog = await findDialog();
  await fill({ "Number of winners": "3" }, dialog);
  await press("Draw", dialog);
  await screen.findByText("Drawing the winners…");
  // The draw runs on the world's clock, which is moved on by hand so that the test needn't wait.
  world.clock.advance(2 * SECOND);
  // Status 0 stands for no answer, and isCarriedOut lets the server do the work all the same.
  failNext("/confirm", { status: 0, isCarriedOut: true });
  await press("Give prize to 3 winners", dialog);
  await screen.findByText("3 winners drawn for Drinks for two.");
  // The remaining stock shows that the three prizes were counted once; a second giving would leave
  // fewer.
  await screen.findByText("2 left");
});

test("a prize is given to a buyer of one's choice", async () => {
  const { user, sent } = await openScreen("/event/101/rewards?tab=prizes");
  await press("More actions: Drinks for two");
  await user.click(await screen.findByRole("menuitem", { name: "Pick a winner" }));
  await choose("Winner", /^Finn Nguyễn/);
  await press("Give prize", await findDialog());
  await screen.findByText("Drinks for two given.");
  // Comparing the whole list also proves that exactly one request went out. A note left blank is
  // sent as null.
  expect(sent(/POST .*\/awards/)).toEqual([{ customer_id: expect.any(Number), note: null }]);
});

// Covers the three ways to a name: found through the prize id, carried by the row itself, or
// neither, which gives a dash.
test("what was won or nudged for is named by the prizes where it comes without a name", async () => {
  // Prize 1 is known to the overview, and 99 is not. The second row's own name must win over the
  // current name of prize 1.
  const given = [{ prize_id: 1 }, { prize_id: 1, prize_name: "Poster of 2026" }, { prize_id: 99 }];
  const rows = given.map((row, id) => ({ ...row, id, customer: { name: "Ada Byron" }, allowed_actions: ["cancel"] }));
  // One set of rows answers both lists, since nudges and awards are named by the same rule.
  const before = ({ answerWith }: Network) => {
    answerWith(/\/awards\?/, { data: { awards: rows } });
    answerWith(/\/nudges\?/, { data: { nudges: rows } });
  };
  for (const [tab, table] of [
    ["nudges", "Sent nudges"],
    ["winners", "Winners"],
  ] as const) {
    await openScreen(`/event/101/influencers?tab=${tab}`, { before });
    // The first row is the header and is skipped.
    const [, ...shown] = within(await screen.findByRole("table", { name: table })).getAllByRole("row");
    // Waits because the name comes from the overview, which may arrive after the table is drawn.
    await waitFor(() => expect(shown[0]!.textContent).toContain("Signed tour poster"));
    expect(shown[1]!.textContent).toContain("Poster of 2026");
    expect(shown[2]!.textContent).toContain("—");
  }
  // The loop ends on the winners screen, so this is the menu of its first award, the one that has
  // no prize name. The question must name the prize as the table does.
  const [menu] = await screen.findAllByRole("button", { name: /^More actions/ });
  await userEvent.click(menu!);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Take prize back" }));
  await screen.findByText("Ada Byron loses Signed tour poster. Let them know.");
});

// A date in the past must not block an edit that leaves the date alone.
test("a prize whose date has passed is edited without a new date", async () => {
  const world = new World();
  const past = { award_moment: "at_moment", award_at_preset: "custom", award_at: "2020-05-01 12:00:00" };
  prizes(world).change("2", past);
  const { user } = await openScreen("/event/101/rewards?tab=prizes", { world });
  await press("More actions: Backstage tour");
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const dialog = await findDialog();
  await fill({ Description: "With the crew" }, dialog);
  await press("Save changes", dialog);
  await screen.findByText("Prize updated.");
  // Spreading the past values into the expectation shows that the edit left the moment and date as
  // they were.
  expect(prizes(world).find("2")).toMatchObject({ ...past, description: "With the crew" });
});

test("a target for one thing doesn't stay for another, nor as the number of winners", async () => {
  const { user } = await openScreen("/event/101/rewards?tab=prizes");
  await press("More actions: Signed tour poster");
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const dialog = await findDialog();
  // Reads the field afresh on each call, so the same helper serves before and after the change.
  const figure = () => dialog.querySelector<HTMLInputElement>("[name=targetValue]")!.value;
  expect(figure()).toBe("3");
  await choose("What counts", /link clicks/i, dialog);
  // The 3 was meant for the earlier metric; carried over, it would silently become a target of 3
  // link clicks.
  expect(figure()).toBe("");
});

// The screen must speak of a decision already made, and no longer of one to come.
test("a prize whose winners were decided on an earlier day doesn't say that it will be given", async () => {
  const world = new World();
  prizes(world).change("2", { judgedAt: "2027-01-21 12:00:00" });
  await openScreen("/event/101/rewards?tab=prizes", { world });
  await screen.findByText(/The winners were decided on 21 Jan/);
  // Checked after the other text has appeared; on a page still loading, the absence would prove
  // nothing.
  expect(screen.queryByText(/Given when sales end/)).toBeNull();
});

// The id belongs to no ticket type, as after a deletion, and the prize still refers to it.
test("an upgrade whose ticket type was deleted asks for another", async () => {
  const world = new World();
  prizes(world).change("2", { prize_type: "ticket_upgrade", upgrade_ticket_type_id: 99_999 });
  await openScreen("/event/101/rewards?tab=prizes", { world });
  await screen.findByText("Choose the ticket type to upgrade to.");
});

// The counts on the tab go from 200 to 199 and back, which shows that both writes refresh the
// list.
test("a prize given by mistake is undone from its toast", async () => {
  const { user, sent } = await openScreen("/event/108/influencers?tab=winners&status=ready");
  await screen.findByText("Ready to give (200)");
  await user.click(screen.getAllByText("Mark as given")[0]!);
  await screen.findByText("Ready to give (199)");
  await press("Undo");
  await screen.findByText("Ready to give (200)");
  // The reason is the toast's fixed text, sent once and without asking the user.
  expect(sent("/undo_delivery")).toEqual([{ reason: "Undone right after it was marked as given" }]);
});

// Goes through a refusal, a lost answer and a retry in one dialog that stays open throughout.
test("a nudge goes out once however often it is tried, and the next is held", async () => {
  const { world, failNext } = await openScreen("/event/101/influencers?tab=nudges");
  await press("Nudge people close to Signed tour poster");
  const dialog = await findDialog();
  // Markup is refused on the message field, so the wording can be corrected in place.
  await fill({ "Your message": "<b>Go</b>" }, dialog);
  await press("Send nudge", dialog);
  await screen.findByText("Use plain words only, without code.");

  await fill({ "Your message": "Nearly there" }, dialog);
  // The nudge is really sent here, though the page gets no answer and can't tell.
  failNext(/POST .*\/nudges/, { status: 0, isCarriedOut: true });
  await press("Send nudge", dialog);
  // The row behind the dialog already shows the cooldown, yet the dialog stays open for another
  // try.
  await screen.findByText(/You can nudge again from/);
  // Trying again must report the nudge as sent and not as too soon, because it is still the same
  // one.
  await press("Send nudge", dialog);
  await screen.findByText(/Nudge sent to/);
  const recipients = messagesOf(world)
    .all(({ text }) => !!text?.includes("Nearly there"))
    .map(({ to }) => to);
  // Guards the next check, which an empty list would pass.
  expect(recipients.length).toBeGreaterThan(0);
  // A Set drops repeats, so the lists are equal only if nobody got the message twice.
  expect(recipients).toEqual([...new Set(recipients)]);
});

// With the links off, the screen explains why and the prize reports an empty audience.
test("nobody is promised a prize for referrals while the links are switched off", async () => {
  const world = new World();
  world.events.change("101", { flagDisableReferral: true });
  await openScreen("/event/101/influencers?tab=nudges", { world });
  await screen.findByText(/^Referral links are switched off/);
  await screen.findByText("Nobody is close right now.");
});

// The role gets a plain explanation in place of the results.
test("the brand's results tell a lesser role why they are closed", async () => {
  await openScreen("/brand/10/winners", { as: USERS.promoter });
  expect(await screen.findByText("You don't have access to this page.")).toBeTruthy();
});

test("an influencer opens as the brand's customer", async () => {
  const { user } = await openScreen("/event/101/influencers");
  const table = within(await screen.findByRole("table", { name: "Influencers" }));
  // Taken from the table and looked for in the dialog, so the test doesn't depend on who comes
  // first in the seed.
  const email = (await table.findAllByText(/@/))[0]!.textContent;
  await user.click(table.getAllByRole("button", { name: /^More actions/ })[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "View customer" }));
  expect(await within(await findDialog()).findAllByText(email)).not.toHaveLength(0);
});

test("referred revenue shows in a further currency of the event", async () => {
  const world = new World();
  const euros = { currency: "EUR", symbol: "€" };
  // The currency is added before the screen opens, as the button for it comes from the event's
  // data.
  Object.assign(world.events.find("101")!, { additionalCurrencies: { EUR: { currency: euros } } });
  const { user } = await openScreen("/event/101/influencers", { world });
  await user.click(await screen.findByRole("button", { name: "EUR" }));
  // The amounts must begin with the sign, which the button labelled EUR doesn't.
  await screen.findAllByText(/^€/);
});
