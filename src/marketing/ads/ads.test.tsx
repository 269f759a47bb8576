/*
 * Runs the advertising screens against a local API whose records live in a world that each test
 * can change. The tests act as a user would, by label and button, and then look at the text on the
 * screen, at the requests that were sent or at the records themselves. Changes made to the world
 * before a screen opens are part of its first load; those made afterwards play a colleague's edit
 * or the passing of time. Two tests also call the API directly, to prepare a consent or to compare
 * sums.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { readDate } from "@/kernel/format/dates";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { adAccounts, adCampaigns } from "../../../local-api/marketing/ads/records.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ADS = "/brand/10/ads";

test("a draft is resumed, held at a floor, given the assistant's copy and scheduled", async () => {
  const { world, sent } = await openScreen(`${ADS}/campaigns/new?draft=119&step=budget`);
  await screen.findByLabelText(/^Budget\W*$/);
  // Split evenly over three networks this is £10.00 each, which brings up TikTok's minimum.
  await fill({ Budget: "30" });
  await press("Continue");
  await screen.findByText(/TikTok needs a budget of at least US\$20.00/);
  await screen.findByText(/Some networks are below their minimum/);
  // Pressing Continue at a budget below the floor must not have saved anything.
  expect(sent("PATCH")).toEqual([]);

  await fill({ Budget: "100" });
  // £100.00 is 10,000 pence, or three times 3,333 with one left over, so one of the networks gets
  // £33.34.
  await screen.findByText("£33.34 a day");
  await press("Continue");
  await press("Create ad");
  const dialog = await findDialog();
  await press("Write with Orin", dialog);
  // The job has to have been asked about once before the clock moves on, or the advance could come
  // before there is a job to finish.
  await waitFor(() => expect(sent("GET /api/brands/10/ads/creative-copy-jobs")).not.toEqual([]));
  world.clock.advance(2000);
  await press("Use this copy", dialog);
  await press("Create ad", dialog);
  // The new ad is ticked without the user choosing it.
  await screen.findByRole("radio", { name: /Don't miss/, checked: true });
  await press("Continue");
  await screen.findByText(/^Winter Lights: Opening Night · .+/);
  await press("Set the start to now");
  await press("Schedule campaign");

  await screen.findByRole("heading", { name: "Final week push" });
  // Looks at the last save alone, since the steps before it may have saved too. The £100.00 from
  // the budget step arrives as 10,000 cents.
  expect(sent("PATCH").at(-1)).toMatchObject({
    data: { attributes: { status: "scheduled", budget_cents: 10_000, creative_id: 1001 } },
  });
  // The draft was resumed, so no second campaign may be created, and scheduling goes through the
  // PATCH and not through an action.
  expect(sent(/POST .*campaigns/)).toEqual([]);
});

test("a draft that changes its event has that one's name and end", async () => {
  const world = new World();
  // Gives the draft a name in the pattern of event and objective, which is the kind that follows a
  // change of event.
  adCampaigns(world).change("119", { name: "Winter Lights: Opening Night – Sell tickets" });
  const { sent } = await openScreen(`${ADS}/campaigns/new?draft=119`, { world });
  await choose(/^Event/, /The Velvet Foxes/);
  await press("Continue");
  // The event's end is a local time in its own timezone, while the campaign's is an instant, so
  // the expected value is converted before it is compared.
  const { endDate, timezone } = world.events.find("102")!;
  const attributes = { name: "The Velvet Foxes – Sell tickets", ends_at: readDate(endDate, timezone)!.toISOString() };
  await waitFor(() => expect(sent("PATCH")).toMatchObject([{ data: { attributes } }]));
});

test("a network that fails to launch is retried, and one that goes on spending is stopped", async () => {
  const { world } = await openScreen(`${ADS}/campaigns/119`);
  // Moves the world on and reads the brand's data again at once, so the test doesn't have to sit
  // through the polling interval.
  async function wait() {
    world.clock.advance(8000);
    await refresh({ brandId: "10" });
  }
  await press("Launch now");
  await screen.findByText("TikTok: launching");
  await wait();
  // The retry only queues the launch again, hence a waiting state first and "Active" after one
  // more wait.
  await press("Check the network, then launch again");
  await within(await screen.findByLabelText("TikTok")).findByText("Waiting to launch");
  await wait();
  await within(screen.getByLabelText("TikTok")).findByText("Active");

  await press("Pause campaign");
  // A partial success: three results of which one failed.
  await screen.findByText("The campaign was paused on 2 of 3 networks.");
  // The campaign is paused while Google Ads is still active, the combination that isStillSpending
  // looks for.
  await screen.findByText("Some ads may still be spending");
  await screen.findByText("Still spending");
  await press("Pause on Google Ads again");
  await screen.findByText("Campaign paused.");
  await screen.findByText("Meta: paused");
  // The warning goes only once the campaign has been read again, so its absence is waited for.
  await waitFor(() => expect(screen.queryByText(/may still be spending/)).toBeNull());
});

test.each([
  ["page can't be opened", { status: "unpublished" }, /nobody can open its page/],
  [
    "day has passed",
    { startDate: "2020-01-01 20:00:00", endDate: "2020-01-01 23:00:00" },
    /ads for it only cost money/,
  ],
  ["tickets are for invited people", { flagInvitationsOnly: true }, /^Only people you invite can buy tickets/],
])("a campaign says so where its event's %s", async (_, change, notice) => {
  // The event is changed before the screen opens, so the notice has to come from the first load.
  const world = new World();
  world.events.change("101", change);
  await openScreen("/brand/10/ads/campaigns/120", { world });
  await screen.findByText(notice);
});

// The flag sets up the event and also picks the path through the test. With false no dialog is
// answered, so a question asked needlessly would hold up the last message and fail the test.
test.each([true, false])("resuming a campaign from the list asks first where nobody can buy: %s", async (isAsked) => {
  const world = new World();
  world.events.change("102", { flagInvitationsOnly: isAsked });
  const { user } = await openScreen(`${ADS}/campaigns`, { world });
  await press(/^More actions/, await rowOf("Tour awareness"));
  await user.click(await screen.findByRole("menuitem", { name: "Resume campaign" }));
  if (isAsked) {
    await screen.findByText(/^Only people you invite can buy tickets/);
    await press("Resume campaign", await findDialog());
  }
  await screen.findByText("Campaign resumed.");
});

test("a campaign isn't launched at a budget that a colleague has changed since", async () => {
  const { world } = await openScreen(`${ADS}/campaigns/119`);
  // The old budget must be on the screen before the colleague changes it, or there would be no
  // difference to notice.
  await screen.findByText(/£60.00 a day/);
  // 60,000 cents is £600.00, ten times what the user has read.
  adCampaigns(world).change("119", { budget_cents: 60_000 });
  await press("Launch now");
  await screen.findByText(/£600.00 a day/);
  // The first press only brought the new budget into view; nothing was launched.
  expect(adCampaigns(world).find("119")?.status).toBe("draft");
  // By now the user has seen £600.00, so the same button goes through.
  await press("Launch now");
  await waitFor(() => expect(adCampaigns(world).find("119")?.status).toBe("active"));
});

test("a scheduled campaign is taken back, to be changed in the builder", async () => {
  const world = new World();
  // A start this far ahead keeps the campaign from being due while the test runs.
  adCampaigns(world).change("119", { status: "scheduled", starts_at: "2099-05-01T10:00:00Z" });
  await openScreen(`${ADS}/campaigns/119`, { world });
  await screen.findByText(/Starts 1 May 2099/);
  await press("Back to draft");
  await screen.findByRole("link", { name: "Continue draft" });
});

test("a campaign that spends says when it stops, and that it doesn't by itself", async () => {
  const world = new World();
  const { user } = await openScreen(`${ADS}/campaigns`, { world });
  within(await rowOf("Line-up")).getByText("Ends: When you pause it");
  // This one is a draft and spends nothing, so it has no end to tell.
  expect(within(await rowOf("Final week push")).queryByText(/^Ends/)).toBeNull();
  // Changed after the list has loaded; the campaign's own screen has to show the new end.
  adCampaigns(world).change("120", { ends_at: "2099-05-08T10:00:00Z" });
  await user.click(screen.getByRole("link", { name: "Line-up" }));
  await screen.findByText(/£40.00 a day · Ends: .*8 May 2099/);
});

test("the list is filtered, and a pause from it that one network ignores stays in sight", async () => {
  const { user } = await openScreen(`${ADS}/campaigns`);
  await screen.findByText("Tour awareness");
  // Takes the first row's menu, as each row has a button by this name.
  await user.click(screen.getAllByRole("button", { name: /^More actions/ })[0]!);
  await user.click(await screen.findByRole("menuitem", { name: "Pause campaign" }));
  await screen.findByText(/1 of 2 networks/);
  await choose(/status/i, "Paused");
  // The draft's disappearance shows that the filter has taken effect, so the next line is about
  // the filtered list.
  await waitFor(() => expect(screen.queryByText("Final week push")).toBeNull());
  // The campaign counts as paused and passes the filter, yet the network that ignored the pause
  // still has to be mentioned.
  await screen.findByText(/still spending/i);
});

/**
 * A queued deployment without a creative, which the screen tells as waiting to launch.
 */
const WAITING = { status: "queued", creative_id: null } as const;

// Each row has the text to expect, then what is laid over the Meta and the Google deployment. One
// waiting network outweighs a failed one, and an active one outweighs a waiting one. The last two
// rows check that a network which differs from the campaign's overall status is named on its own.
test.each([
  ["Didn't launch", { status: "failed" }, { status: "failed" }],
  ["Waiting to launch", { status: "failed" }, WAITING],
  ["Active", { status: "active" }, WAITING],
  ["Google Ads: Waiting to launch", { status: "active" }, WAITING],
  ["Meta: Didn't launch", { status: "failed" }, { status: "active" }],
] as const)("a campaign's status is told by what its networks do: %s", async (status, first, second) => {
  const world = new World();
  const [meta, google] = adCampaigns(world).find("120")!.deployments;
  // Alters the world's own records in place, so it has to happen before the screen opens.
  Object.assign(meta!, first);
  Object.assign(google!, second);
  await openScreen(`${ADS}/campaigns/120`, { world });
  await screen.findByText(status);
});

test("a running campaign's split is held at a floor, asks after a colleague's, and is then changed", async () => {
  const { sent, world } = await openScreen(`${ADS}/campaigns/120?tab=networks`);
  await press("Change the split");
  const dialog = await findDialog();
  const [weight] = within(dialog).getAllByRole("textbox");
  // With 500 parts for Meta and 1 for Google, Google's share of £40.00 a day is about 8 pence, far
  // below any such minimum.
  fireEvent.change(weight!, { target: { value: "500" } });
  await press("Save", dialog);
  await within(dialog).findByText(/Some networks are below their minimum/);
  fireEvent.change(weight!, { target: { value: "2" } });
  // The colleague's weight arrives while the dialog is open, so the save is based on a split that
  // is no longer current.
  adCampaigns(world).find("120")!.deployments[1]!.budget_weight = 3;
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await screen.findByText("Meta: budget updated");
  // One POST in all: neither the split below the floor nor the save that led to the question was
  // sent. Google goes out with the 1 that the user saw, not the colleague's 3.
  expect(sent("POST")).toMatchObject([{ weights: { meta: 2, google: 1 } }]);
});

test("a running campaign's settings name the minimum that its budget is below", async () => {
  await openScreen(`${ADS}/campaigns/120?tab=settings`);
  await fill({ Budget: "2" });
  await screen.findByText(/^Google Ads needs a budget of at least/);
  await fill({ Budget: "500" });
  // The pattern names no network, so no minimum at all may be left on the screen.
  await waitFor(() => expect(screen.queryByText(/needs a budget of at least/)).toBeNull());
});

test("a return from a consent page is announced, and a broken or expired one says so", async () => {
  // The address carries one result for each network. Meta's asks for an account to be chosen from
  // a selection that the API doesn't know, which leads to the picker's expired notice.
  await openScreen(`${ADS}/accounts?tiktok=declined&other=connected&meta=choose_account&meta_selection=old`);
  await screen.findByText(/You didn't connect TikTok/);
  await screen.findByText("This choice has expired");
});

test("Meta that is connected again has its present ad account ticked", async () => {
  const { app, world, post } = signIn(USERS.owner);
  // Makes this the connected account before consent is given, so the picker has something to find
  // among those offered.
  adAccounts(world).change("1", { external_account_id: "act_482177" });
  const { body } = await post("brands/10/ads/networks/meta/authorize", {});
  // Consents as the user would on the network's page; the redirect's address is then opened in the
  // same world, where the new selection exists.
  const answer = await app.request(body.data.authorize_url, { method: "POST", body: "choice=allow" });
  await openScreen(answer.headers.get("Location")!, { world });
  // Ticked because it is the connected one, ahead of the picker's fallback to the first in the
  // list.
  await screen.findByRole("radio", { name: /Festival season/, checked: true });
});

test("a failed list of accounts isn't shown as nothing connected", async () => {
  await openScreen(`${ADS}/accounts`, {
    // Fails twice in a row, so a single repeat of the request can't hide the failure.
    before: ({ failNext }) => failNext("GET /api/brands/10/ads/accounts", { times: 2 }),
  });
  await screen.findByText("We couldn't load your ad accounts");
  expect(screen.queryByText("Not connected")).toBeNull();
});

test("the overview's spend is that of the campaigns, in each currency", async () => {
  const api = signIn(USERS.owner);
  // Campaign 120 is still running and so isn't in this list, which is why adding it below doesn't
  // count it twice.
  const { body } = await api.get("brands/10/ads/campaigns?status=completed,archived,paused");
  const campaigns: { attributes: { currency: string; spend_cents: number } }[] = body.data.items;
  await api.post("brands/10/ads/campaigns/120/pause", {});
  // Paused a second time because a network can ignore the first, and one that goes on spending
  // would move the sum.
  await api.post("brands/10/ads/campaigns/120/pause", {});
  campaigns.push((await api.get("brands/10/ads/campaigns/120")).body.data);
  for (const currency of new Set(campaigns.map(({ attributes }) => attributes.currency))) {
    // Amounts are summed within one currency and compared with the overview for that currency,
    // never across two.
    const own = campaigns.filter(({ attributes }) => attributes.currency === currency);
    const overview = await api.get(`brands/10/ads/performance?currency=${currency}`);
    expect(overview.body.data.spend_cents).toBe(own.reduce((sum, { attributes }) => sum + attributes.spend_cents, 0));
  }
});

test("typed details connect a network once it accepts them", async () => {
  await openScreen(`${ADS}/accounts`);
  await press("Connect");
  const dialog = await findDialog();
  // The API turns this token down, and the dialog has to stay open with the account id still
  // filled in.
  await fill({ "Ad account ID": "a2", "Access token": "short" }, dialog);
  await press("Connect", dialog);
  await screen.findByText("The network didn't accept this token");
  // Only the token is typed again; the second attempt relies on the id entered before.
  await fill({ "Access token": "0123456789ab" }, dialog);
  await press("Connect", dialog);
  await screen.findByText("Reddit is connected.");
});

test("targeting is saved against the version that was seen", async () => {
  const { sent } = await openScreen(`${ADS}/accounts`);
  await press("Edit targeting");
  await press("Save", await findDialog());
  await screen.findByText("Targeting saved");
  // Nothing was edited, yet the save still has to name the version of the settings that the dialog
  // was opened on.
  expect(sent("POST /api/brands/10/ads/accounts/2/settings")).toMatchObject([{ expected_version: 1 }]);
});

test("targeting names the colleague who last edited it", async () => {
  const { world } = await openScreen(`${ADS}/accounts`);
  const { id, firstName, lastName } = USERS.marketing;
  // The seed has the user's id as text, while this record takes a number.
  adAccounts(world).change("2", {
    settings_updated_at: world.now().toISOString(),
    settings_updated_by_customer_id: Number(id),
  });
  await screen.findByText("Edit targeting");
  // The accounts were loaded before the change, so they are read again before the dialog opens on
  // them.
  await refresh({ brandId: "10" });
  await press("Edit targeting");
  await screen.findByText(new RegExp(`^Last edited by ${firstName} ${lastName}, `));
});

test("a role without advertising is told who has it, and nothing is asked of the platform", async () => {
  const { sent } = await openScreen(`${ADS}/campaigns`, { as: USERS.stats });
  await screen.findByText("For brand owners, admins and marketing team members");
  // Checked after the notice is up, when the screen has had its chance to ask for something.
  expect(sent(/\/ads\//)).toEqual([]);
});

test("a paused campaign is renamed, which sends nothing else, and deleted", async () => {
  const { sent } = await openScreen(`${ADS}/campaigns/118?tab=settings`);
  await screen.findByLabelText(/Campaign name/);
  await fill({ "Campaign name": "Spring tour" });
  await press("Save changes");
  await screen.findByRole("heading", { name: "Spring tour" });
  // Compared with toEqual, so one extra field or a second PATCH would fail the test. Besides the
  // name, only the version that the edit was based on goes along.
  expect(sent("PATCH")).toEqual([{ data: { attributes: { name: "Spring tour", expected_version: 1 } } }]);
  await press("Delete campaign");
  // The second press is the confirmation inside the dialog, whose button has the same name as the
  // one that opened it.
  await press("Delete campaign", await findDialog());
  await screen.findByText("Campaign deleted");
});
