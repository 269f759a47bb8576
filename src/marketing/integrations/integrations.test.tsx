/*
 * Drives the marketing platform page of brand 10 through its visible controls, against a local
 * World that plays the server. Each test opens the screen with openScreen, finds controls by
 * label, role or text, and checks what is shown, which requests sent has recorded, or what the
 * World holds afterwards. Where a test needs a provider's consent first, it signs in with signIn,
 * posts the consent and only then opens the screen on that same World.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { refreshBrand } from "@/kernel/cache/refresh";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { switchFeaturesOn } from "../../../local-api/outside/settings.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/marketing-platform";
const CONNECTIONS = "/api/brands/10/marketing-platform/connections";

/**
 * Builds a new World on each call, so that one test's changes don't reach another. A plain new
 * World() leaves the features off, which the access test relies on.
 */
function openWorld() {
  const world = new World();
  switchFeaturesOn(world);
  return world;
}
/**
 * findByRole waits for the region and rejects when none turns up, so awaiting a card is already a
 * check.
 */
const card = (name: string) => screen.findByRole("region", { name });

// With the features off, stats gets the notice while platformStaff still sees the purchase and
// sign-up capture.
test.each([
  ["stats", true, "For brand owners, admins and marketing team members."],
  ["stats", false, "Not switched on yet."],
  ["platformStaff", false, "Purchase & sign-up capture"],
] as const)("%s, with integrations on: %s", async (role, isOn, text) => {
  await openScreen(PAGE, { as: USERS[role], world: isOn ? openWorld() : new World() });
  expect(await screen.findByText(text)).toBeTruthy();
});

test("a brand that has lost its integrations can still disconnect", async () => {
  const { sent } = await openScreen(PAGE);
  await press("Disconnect Mailchimp");
  await screen.findByText(/once your access is restored/);
  // Looked up inside the dialog, so that a button on the page behind it can't be the one pressed.
  await press("Disconnect", await findDialog());
  await screen.findByText("Not switched on yet.");
  // The request's path goes on with the connection's id, so this is only its common start.
  expect(sent(`DELETE ${CONNECTIONS}`)).toHaveLength(1);
});

test("whoever comes back from Meta is asked for the ad account, or told that the connection broke off", async () => {
  // Without meta_selection there is no list of accounts to choose from, and the return is told as
  // a connection that broke off.
  await openScreen(`${PAGE}?meta=choose_account`, { world: openWorld() });
  await screen.findByText(/couldn't finish connecting with Meta/);
  await openScreen(`${PAGE}?meta=choose_account&meta_selection=old`, { world: openWorld() });
  await screen.findByRole("dialog", { name: "Choose an ad account" });
  // The parameters are taken out of the address once they have been acted on.
  expect(location.search).toBe("");
});

test("after Meta's consent the ad account is chosen, and a pixel turned on", async () => {
  // The consent happens outside the screen: the API gives the address, the answer "allow" is
  // posted there, and the Location header of the reply is where a browser would go next. The
  // screen opens on that address with the same world, since the consent was recorded there.
  const { app, get, world } = signIn(USERS.owner, openWorld());
  const { authorizeUrl } = (await get("brands/10/platform-pixels/authorize")).data;
  const answer = await app.request(authorizeUrl, { method: "POST", body: "choice=allow" });
  const { user } = await openScreen(answer.headers.get("Location")!, { world });
  await user.click(await screen.findByRole("radio", { name: "Lantern Hall Ads" }));
  await press("Use this account");
  await user.click(await screen.findByRole("radio", { name: /^Ticket shop/ }));
  await press("Turn on pixel");
  await screen.findByText("Your Meta pixel is on.");
});

// The flag outranks the status: "error" with a true flag has settings, "CONNECTED" with a false
// one has none. The status decides only where no flag is sent. The flag may come as connected or
// is_connected.
test.each([
  [{ status: "connected" }, true],
  [{ status: "CONNECTED", connected: false }, false],
  [{ status: "error", is_connected: true }, true],
  [{ status: "pending" }, false],
])("a tool with %j has its sync settings: %s", async (sent, hasSettings) => {
  const connection = { id: 1, provider: "mailchimp", name: "Lantern Hall", ...sent };
  await openScreen(PAGE, {
    world: openWorld(),
    before: ({ answerWith }) => answerWith(/connections$/, { data: [connection] }),
  });
  // Waits until the connection is on the page. The next line's queryByRole doesn't wait, so
  // without this an absent region could just mean that nothing had loaded yet.
  await within(await card("Mailchimp")).findByText("Lantern Hall");
  expect(!!screen.queryByRole("region", { name: "Sync settings: Mailchimp" })).toBe(hasSettings);
});

test("a bad key keeps the dialog, which can't be left while a key is checked", async () => {
  const { sent, hold, user } = await openScreen(PAGE, { world: openWorld() });
  await press("Connect", await card("Brevo"));
  const dialog = await findDialog();
  for (const [key, answer] of [
    ["  ", /This is required/],
    ["wrong", /didn't accept this key/],
  ] as const) {
    await fill({ "API key": key }, dialog);
    await press("Connect", dialog);
    await within(dialog).findByText(answer);
  }
  // The spaces around the key are typed on purpose: the request checked at the end carries "key-1"
  // without them.
  await fill({ "API key": " key-1 " }, dialog);
  // Keeps the request unanswered until release is called, so that Escape is pressed while the key
  // is still being checked.
  const release = hold(`POST ${CONNECTIONS}`);
  await press("Connect", dialog);
  await screen.findByText("Checking with Brevo…");
  await user.keyboard("{Escape}");
  // The very same dialog and no second one, so Escape has neither closed it nor opened another on
  // top.
  expect(screen.getAllByRole("dialog")).toEqual([dialog]);
  release();
  await card("Sync settings: Brevo");
  // Takes the last request, because the key "wrong" was posted before it.
  expect(sent(`POST ${CONNECTIONS}`).at(-1)).toEqual({
    data: { attributes: { provider: "brevo", credentials: { api_key: "key-1" } } },
  });
});

test("a CRM that isn't told who has unsubscribed is warned of, while it gets contacts", async () => {
  const { app, get, world } = signIn(USERS.owner, openWorld());
  const { authorize_url } = (await get("brands/10/marketing-platform/hubspot/authorize")).data;
  await app.request(authorize_url, { method: "POST", body: "choice=allow" });
  const { user } = await openScreen(PAGE, { world });
  const warning = /^HubSpot may write to people who have unsubscribed/;
  const isGone = () => waitFor(() => expect(screen.queryByText(warning)).toBeNull());
  await screen.findByText(warning);
  // The warning needs both conditions: it goes when contacts are off, comes back when they are on,
  // and goes again once a field for opted-out people is chosen.
  await user.click(screen.getByLabelText("Send contacts"));
  await isGone();
  await user.click(screen.getByLabelText("Send contacts"));
  await screen.findByText(warning);
  await choose("Opted out of emails", "Unsubscribed");
  await isGone();
});

test("a setting is sent alone, and taken back when it fails", async () => {
  const { sent, failNext, user } = await openScreen(PAGE, { world: openWorld() });
  await choose("Audience to sync into", /^Members/);
  const buyers = await screen.findByLabelText<HTMLInputElement>("Add buyers after purchase");
  // The first PATCH must be out before failNext is set, or the failure would hit the audience
  // instead of the buyers.
  await waitFor(() => expect(sent(`PATCH ${CONNECTIONS}`)).toHaveLength(1));
  failNext(`PATCH ${CONNECTIONS}`, { status: 422, fields: { sync_buyers: "Not now" } });
  await user.click(buyers);
  await screen.findByText("Not now");
  // The box was ticked before the click, so the refused change has been taken back.
  expect(buyers.checked).toBe(true);
  expect(sent(`PATCH ${CONNECTIONS}`)).toEqual(
    [{ audience_id: "members" }, { sync_buyers: false }].map((attributes) => ({ data: { attributes } })),
  );
});

test("the marketing team edits Hive and Laylo, and a colleague's change overwrites nothing typed", async () => {
  const { world } = await openScreen(PAGE, { as: USERS.marketing, world: openWorld() });
  await fill({ "Hive account ID": "mine" });
  world.brands.change("10", { hiveBrandId: "theirs", layloWebhookUrl: "https://laylo.example/1" });
  // A change made in the World doesn't reach the open screen by itself; this reads the brand
  // again. The untouched Laylo field then follows the server, while the typed Hive text stays
  // until "Load latest".
  await refreshBrand("10");
  await screen.findByDisplayValue("https://laylo.example/1");
  await screen.findByDisplayValue("mine");
  await press("Load latest");
  await screen.findByDisplayValue("theirs");

  await fill({ "Laylo webhook URL": "laylo" });
  await press("Save", await card("Laylo"));
  await screen.findByText(/doesn't look like a valid Laylo/);
  await press("Turn off", await card("Laylo"));
  await press("Turn off", await findDialog());
  await screen.findByText("Laylo turned off.");
  // Turning Laylo off stores an empty URL and leaves the colleague's Hive ID as it was; "mine" was
  // never saved.
  expect(world.brands.find("10")).toMatchObject({ layloWebhookUrl: "", hiveBrandId: "theirs" });
});
