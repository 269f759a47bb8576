/*
 * Drives the event's settings, contact and NFT screens by their roles and visible texts, while a
 * World from local-api answers as the server. openScreen hands back that world and the requests
 * sent, so a test can change data behind the open page and then check both what the user reads and
 * what was stored. Several tests build the World themselves, to have their data in place before
 * the page first loads. The agreement and email functions are also called directly, where exact
 * output matters.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { SET_SHARED_STATE } from "@/kernel/store/shared-state";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { customFields } from "../../../local-api/events/settings/custom-fields.ts";
import { channelSwitches } from "../../../local-api/events/settings/selling-channels.ts";
import { USERS } from "../../../local-api/seed.ts";
import { permissions, type PermissionRow } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import {
  appendReference,
  currentSection,
  normalizeCustomTerms,
  withoutSection,
  withSection,
} from "./agreement/agreement";
import { renderConfirmationEmailPreview } from "./previews/confirmation-email";

const SETTINGS = "/event/101/settings";
const toggle = async (name: string) => (await screen.findByRole("switch", { name })).click();
/**
 * queryByRole gives null where getByRole would throw, so waitFor can poll until the dialog has
 * left the page.
 */
const dialogGone = () => waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

/**
 * The row's name becomes part of a pattern that has to match from the start of the button's name.
 * The beginning of a name is therefore enough, but characters with a meaning in regular
 * expressions would act as such.
 */
async function pickAction(row: string, action: string) {
  await press(new RegExp(`^More actions:? ${row}`));
  (await screen.findByRole("menuitem", { name: action })).click();
}

test("a save keeps the settings, and never undoes a colleague's edit", async () => {
  const { world } = await openScreen(SETTINGS);
  // This is the stored object itself, not a snapshot: the colleague's edit below is written into
  // it, and the assertions after the save read it again.
  const event = world.events.find("101")!;
  await toggle("Use a seat map");
  await screen.findByText(/Tickets sold before have no seat/);
  await toggle("Sell by invitation only");
  // The button that confirms has the same words as the switch, so the search is kept to the
  // dialog.
  await press("Sell by invitation only", await findDialog());
  await dialogGone();
  await fill({ "Reply-to address": "box@lanternhall.example" });
  // Plays a colleague who saves while this page has unsaved edits. The raised version makes the
  // page's copy stale, so saving first asks whose edits to keep. Neither field was touched on the
  // page, so both have to survive next to the three edits made there.
  Object.assign(event, { displayName: "Renamed", flagCarer: true, version: event.version + 1 });

  await press("Save changes");
  await press(/Keep my/);
  await screen.findByText("Settings saved");
  expect(event).toMatchObject({
    displayName: "Renamed",
    flagCarer: true,
    flagSeatMapAllowed: true,
    flagInvitationsOnly: true,
    confirmationEmailReplyTo: "box@lanternhall.example",
  });
  // The button leaves once nothing is unsaved, which shows that the page has taken over the merged
  // state.
  await waitFor(() => expect(screen.queryByText("Save changes")).toBeNull());
});

test("a higher minimum age here, too, asks to tell the buyers", async () => {
  await openScreen(SETTINGS);
  await choose("Minimum Age", "21");
  await press("Save changes");
  await screen.findByText(/^The minimum age has gone up/);
});

test("the replacing event is found by its id, and is never the event itself", async () => {
  const { world, user } = await openScreen(SETTINGS);
  await toggle("Another event replaces this one");
  await user.click(await screen.findByRole("combobox", { name: "Replaced by" }));
  // Options have to be there before the next check means anything: a list still loading would lack
  // the event's own name as well.
  await screen.findAllByRole("option");
  expect(screen.queryByRole("option", { name: /Opening Night/ })).toBeNull();
  // Digits that the search can only match by id; the single option left is then the one to pick.
  await user.keyboard("103");
  await waitFor(() => expect(screen.getAllByRole("option")).toHaveLength(1));
  await user.click(screen.getByRole("option"));
  await press("Save changes");
  await screen.findByText("Settings saved");
  expect(world.events.find("101")?.supersededByEventId).toBe("103");
});

test("a partner's domain also sets how the event is listed", async () => {
  const { world, store } = await openScreen(SETTINGS);
  expect(screen.queryByText("Access sub-group")).toBeNull();
  // The dispatch comes from outside React's own events, so act flushes the rendering it causes.
  // void keeps the dispatch's result from becoming the callback's return value.
  act(() => void store.dispatch(SET_SHARED_STATE({ isVlDomain: true })));
  await toggle("Keep the event private");
  // The spaces around the name are deliberate: the stored value below is "Members" without them.
  await fill({ "Access sub-group": " Members " });
  await press("Save changes");
  await screen.findByText("Settings saved");
  expect(world.events.find("101")?.vlEventMetadataObj).toMatchObject({ flagPrivate: true, accessSubGroup: "Members" });
});

test("password protection needs a password", async () => {
  const { world, sent } = await openScreen(SETTINGS);
  await toggle("Ask buyers for a password");
  await screen.findByText("There are no passwords.");
  // The switch alone can't be saved. The page reports the missing password, and the same button
  // works once one exists.
  await press("Save changes");
  await screen.findByText("Please add at least one password");

  await press("Create password");
  const dialog = await findDialog();
  await fill({ Password: "encore" }, dialog);
  await press("Save", dialog);
  await dialogGone();
  await press("Save changes");
  await screen.findByText("Settings saved");
  expect(world.events.find("101")?.flagPasswordProtected).toBe(true);

  // Passwords are stored and deleted at once, without "Save changes"; only the switch waits for
  // that button.
  await pickAction("encore", "Delete password");
  await press("Delete password", await findDialog());
  await screen.findByText("There are no passwords.");
  // toMatchObject also compares the length of an array, so exactly one creation and one deletion
  // were sent, in this order. The deletion names the password in its body, together with the event
  // it belongs to.
  expect(sent(/(POST|DELETE) .*passwords/)).toMatchObject([
    { data: { type: "passwords", attributes: { password: "encore", expires_at: null } } },
    { data: { attributes: { password: "encore" }, relationships: { event: { data: { id: "101" } } } } },
  ]);
});

test("a password that has expired opens no sale, nor does one that expires before the sales end for long", async () => {
  const world = new World();
  const colleague = signIn(USERS.owner, world);
  // The first password has run out already, while the second still works but ends before the sales
  // do. Each case has its own warning on the page, so one opening covers both.
  for (const [password, expires_at] of [
    ["early", "2020-01-01 12:00:00"],
    ["encore", "2027-01-08 12:00:00"],
  ])
    await colleague.post("event/101/passwords", { data: { attributes: { password, expires_at } } });
  world.events.change("101", { flagPasswordProtected: true });
  await openScreen(SETTINGS, { world });
  await screen.findByText(/^Expired: 1 Jan 2020/);
  await screen.findByText(/^Once the last password has expired, nobody can buy/);
  await pickAction("encore", "Delete password");
  // This appears before any deletion is confirmed. The expired password is still in the list but
  // doesn't count as another that works.
  await screen.findByText(/^No other password works/);
});

test("the agreement saves by itself, and the page's unsaved edits still save afterwards", async () => {
  const world = new World();
  const event = world.events.change("101", {
    customEventTermsHtml: {
      mainLabel: "",
      htmlArray: ["<p>No glass</p>", null, { label: "Refunds", content: "<p>None</p>" }, { label: "Age", html: "18+" }],
    },
  });
  await openScreen(SETTINGS, { world });
  await toggle("Offer carer tickets");
  await pickAction("Age", "Remove");
  await press("Remove", await findDialog());
  await screen.findByText("Agreement saved");
  expect(event.customEventTermsHtml).toMatchObject({
    mainLabel: "I have read and agree to the {SECTION: Section 1} and {SECTION: Refunds}.",
  });
  // The carer switch was turned on before the agreement was saved. Its edit must not travel along
  // with that save.
  expect(event.flagCarer).toBeFalsy();

  // Goes through without the question about a colleague's edits, although the agreement's own save
  // has just changed the event.
  await press("Save changes");
  await screen.findByText("Settings saved");
  expect(event.flagCarer).toBe(true);
});

test("the consent sentence follows the sections, and a written one is only added to", async () => {
  await openScreen(SETTINGS);
  // Normalises the stored terms first and then adds the labels one at a time, so the sentence
  // passes through every length on the way.
  const add = (stored: unknown, ...labels: string[]) =>
    labels.reduce((held, label) => withSection(held, { label, html: "<p>Text</p>" }), normalizeCustomTerms(stored));
  const three = add(null, "A", "B & b", "C");
  // Three sections are joined with a comma before the "and", two without one. The "&" stays a
  // plain character within the reference.
  expect(three.mainLabel).toBe("I have read and agree to the {SECTION: A}, {SECTION: B & b}, and {SECTION: C}.");
  const [first, second] = three.htmlArray;
  // Adding a section that is already held changes nothing, and removing the last one empties the
  // sentence, too.
  expect(withSection(three, second!)).toEqual(three);
  expect(withoutSection(add(null, "A"), first!)).toEqual({ mainLabel: "", htmlArray: [] });

  // Plays a colleague's removal of A while this user still holds the older list. Removing A once
  // more has to leave the rest alone.
  const byColleague = withoutSection(three, first!);
  expect(withoutSection(byColleague, first!)).toEqual(byColleague);
  // B stood at index 1 in the older list and stands at 0 now. currentSection finds it in the newer
  // one, so the edit replaces B and C keeps its text.
  const edited = withSection(byColleague, { label: "B & b", html: "<p>New</p>" }, currentSection(byColleague, second!));
  expect(edited.htmlArray.map(({ html }) => html)).toEqual(["<p>New</p>", "<p>Text</p>"]);

  // A sentence somebody wrote is extended at its end and not rebuilt. B follows one reference and
  // is joined with "and"; C follows two and gets a comma as well, which is why the result has
  // "and" twice.
  const written = { mainLabel: "I accept the {SECTION: A}", htmlArray: [{ label: "A", html: "a" }] };
  expect(add(written, "B", "C").mainLabel).toBe("I accept the {SECTION: A} and {SECTION: B}, and {SECTION: C}.");
  // The sentence already refers to B, in small letters and without a space, so no second reference
  // is added.
  expect(add({ ...written, mainLabel: "See {section:B}" }, "B").mainLabel).toBe("See {section:B}");
  expect(appendReference(" I accept ", "A")).toBe("I accept {SECTION: A}.");

  const video = `<video src="film.mp4"></video>`;
  // Neither the video nor the paragraph around it is kept, yet the section stays, under a numbered
  // name and with empty html.
  expect(normalizeCustomTerms(`<p>${video}</p>`).htmlArray).toEqual([{ label: "Section 1", html: "" }]);
});

test("the email's preview takes names and texts as they are, and none as code", async () => {
  await openScreen(SETTINGS);
  // Each part has its own trap: an event handler, a "$&" that a plain replacement string would
  // expand, a mark that the template also uses, and a script.
  const html = renderConfirmationEmailPreview(`<p onclick="x()">$& {{order_id}}</p><script>x()</script>`, {
    displayName: "<b>$`",
  });
  // Parsing the result tests what a browser makes of it: the tags in the event's name have to come
  // out as text in the heading.
  const page = new DOMParser().parseFromString(html, "text/html");
  expect(page.querySelector("h1")?.textContent).toBe("<b>$`");
  expect(page.querySelector(".custom")?.innerHTML).toBe("<p>$&amp; {{order_id}}</p>");
  // Without any name the sample one is used, once in the heading and once in the order line at the
  // foot.
  expect(renderConfirmationEmailPreview("", {}).match(/Your Event/g)).toHaveLength(2);
});

test("closing the ticket's preview releases its file, and a failed drawing can be tried again", async () => {
  const revoke = vi.fn();
  // With both functions replaced, no real file is created and each release is counted.
  Object.assign(URL, { createObjectURL: () => "about:blank", revokeObjectURL: revoke });
  const { failNext } = await openScreen(SETTINGS);
  // Only the next request fails, so "Try again" gets its PDF.
  failNext("ticket-designs/preview");
  await press("See a preview");
  await press("Try again", await findDialog());
  await screen.findByRole("link", { name: "Open the PDF" });
  // The failed drawing had no file to release, and the second one is still on show.
  expect(revoke).not.toHaveBeenCalled();
  await press("Close", await findDialog());
  // The release hangs on a promise in the effect's cleanup, so it comes shortly after the dialog
  // closes. One drawing produced a file, hence one call.
  await waitFor(() => expect(revoke).toHaveBeenCalledOnce());
});

test("who manages the event alone isn't sent to its brand's ticket designs", async () => {
  const link = { name: "Open your ticket designs" };
  const { world } = await openScreen(SETTINGS);
  // Seeing the link as the default user first gives its absence for the other user a meaning.
  await screen.findByRole("link", link);
  const isTheirs = ({ userId, scopeId }: PermissionRow) => userId === USERS.finance.id && scopeId === "101";
  // Changes only this user's role for event 101 itself; rows for other scopes stay as they were.
  for (const place of permissions(world).all(isTheirs)) place.role = "admin";
  await openScreen(SETTINGS, { world, as: USERS.finance });
  // The design picker has to be there before the link's absence counts, or a page still loading
  // would pass.
  await screen.findByRole("combobox", { name: "Design for this event" });
  expect(screen.queryByRole("link", link)).toBeNull();
});

test("whoever lets the barcode appear after the doors have opened reads so", async () => {
  const world = new World();
  // Doors open two hours before the start. One hour ahead puts the barcode at 18:00, after the
  // doors at 17:00; two hours puts it at 17:00 as well, which no longer brings the notice.
  world.events.change("101", { startDate: "2090-01-09 19:00:00", checkInStart: "2090-01-09 17:00:00" });
  await openScreen(SETTINGS, { world });
  await fill({ "How many hours before the event the barcode appears": "1" });
  const hint = await screen.findByText("Doors open at 17:00, before the barcode appears.");
  await fill({ "How many hours before the event the barcode appears": "2" });
  // The element found before is read again, so the notice and the usual hint have to share one
  // place.
  await waitFor(() => expect(hint.textContent).toBe("With 0 it shows straight away."));
});

test("a message to wallet pass holders is sent, too, where the answer is their number alone", async () => {
  const { answerWith } = await openScreen(SETTINGS);
  answerWith("wallet-passes/message", { data: 84 });
  await press("Message holders");
  await fill({ Message: "Doors open at 7" }, await findDialog());
  await press("Send message");
  await screen.findByText("Message sent to 84 wallet pass holders");
  await dialogGone();
});

test("wallet passes are messaged, then revoked and turned off", async () => {
  const { world, sent } = await openScreen(SETTINGS);
  await press("Message holders");
  await fill({ Message: "Doors open at 7" }, await findDialog());
  await press("Send message");
  await screen.findByText(/Message sent to \d+ wallet pass holders/);
  await dialogGone();

  await press("Revoke passes");
  const dialog = await findDialog();
  await press("Revoke passes", dialog);
  await screen.findByText("Tick this to go on");
  // A press without the ticks must stop at the message and send nothing.
  expect(sent("wallet-passes/revoke")).toEqual([]);
  for (const box of within(dialog).getAllByRole("checkbox")) box.click();
  await press("Revoke passes", dialog);
  await dialogGone();
  expect(world.events.find("101")?.walletPassesEnabled).toBe(false);
  // Revoking also turns the passes off on the server. The switch has to follow without counting as
  // an unsaved edit, so no save button may appear.
  await screen.findByRole("switch", { name: "Offer wallet passes", checked: false });
  expect(screen.queryByText("Save changes")).toBeNull();
});

test("a selling channel is paused, and a change over a stale one says so", async () => {
  const { world } = await openScreen(SETTINGS);
  await screen.findByRole("link", { name: "Open brand payments" });
  await press("Pause selling on Lumen Assistant");
  await press("Pause", await findDialog());
  await screen.findByText("Paused for this event");

  // Raises the revision behind the page, which still holds the older one, so the server turns the
  // next change down.
  channelSwitches(world).change("event/101/lumen", { revision: 9 });
  await press("Resume selling on Lumen Assistant");
  await press("Resume", await findDialog());
  await screen.findByText(/Somebody else has just changed this/);
  // After the refusal the channel still reads as paused: the page doesn't run ahead of the server.
  screen.getByText("Paused for this event");
});

test("what the server calls a channel's version goes back as it came", async () => {
  // The revision is text here and a number in the test before. The page has to hand it back
  // untouched, without counting on or converting it.
  const channel = { platformId: "lumen", platformName: "Lumen Assistant", brandSelling: true, revision: "v-4f" };
  const { sent } = await openScreen(SETTINGS, {
    before: ({ answerWith }) => answerWith("GET /api/events/101/selling-channels", { data: [channel] }),
  });
  await press("Pause selling on Lumen Assistant");
  await press("Pause", await findDialog());
  await waitFor(() =>
    expect(sent("POST /api/events/101/selling-channels")).toEqual([
      { platformId: "lumen", action: "pause", revision: "v-4f" },
    ]),
  );
});

test("a custom field, a tracking link and a Meta pixel are created", async () => {
  const { failNext, sent, world } = await openScreen(SETTINGS);
  await press("Create custom field", await screen.findByRole("region", { name: "Ticket custom fields" }));
  let dialog = await findDialog();
  await choose(/Type/, "Radio buttons", dialog);
  // The field's name is derived from its label: "Shirt size 2?" loses the digit and the question
  // mark and becomes "shirtSize".
  await fill({ Label: "Shirt size 2?", "Option 1": "M" }, dialog);
  await within(dialog).findByDisplayValue("shirtSize");
  await press("Create", dialog);
  await dialogGone();
  await screen.findByText("Shirt size 2?");

  await press("Generate Sales Tracking Link");
  dialog = await findDialog();
  await fill({ Name: "Reseller" }, dialog);
  await choose("Ticket Type", /^General/, dialog);
  await press("Create", dialog);
  await dialogGone();
  await pickAction("Reseller", "Show Selection");
  await within(await findDialog()).findByText(/^General/);
  // querySelector answers null when there is no footer; ?? undefined turns that into the same as
  // leaving the argument out.
  await press("Close", (await findDialog()).querySelector("footer") ?? undefined);
  await dialogGone();

  await press("Meta pixels");
  await press("Add Meta pixel");
  await fill({ "Pixel ID": "12345", "Access Token": "secret" }, await findDialog());
  // The server carries the change out but the answer is lost, so the page can only say that it may
  // have been saved. Pressing "Save" again must not add the pixel twice, which the list of one at
  // the end confirms.
  failNext("PATCH /api/events/101", { status: 0, isCarriedOut: true });
  await press("Save", await findDialog());
  await screen.findByText(/may have been saved/);
  await screen.findByText("12345");
  await press("Save", await findDialog());
  await dialogGone();
  await pickAction("12345", "Edit");
  await fill({ "Pixel ID": "678" }, await findDialog());
  await press("Save", await findDialog());
  await dialogGone();
  // The edit leaves the token's field alone, so the request leaves the token out and the server
  // keeps the one it has.
  expect(JSON.stringify(sent("PATCH /api/events/101").at(-1))).not.toContain("accessToken");
  expect(world.events.find("101")?.pixels).toMatchObject([{ pixelId: "678", hasAccessToken: true }]);
});

test("an option that a colleague has added to a custom field stays", async () => {
  const world = new World();
  const field = customFields(world).change("811", { type: "select", options: [{ value: "Ramp" }] });
  await openScreen(SETTINGS, { world });
  await screen.findByText("Any access needs?");
  await pickAction("Any access needs", "Edit");
  await press("Add option", await findDialog());
  await fill({ "Option 2": "Hearing loop" }, await findDialog());
  // The option arrives while the dialog is open with an older list. Saving merges the two: the
  // user's own options come first and the colleague's new one follows, so neither side loses an
  // entry.
  customFields(world).change("811", { options: [{ value: "Ramp" }, { value: "Quiet room" }] });
  await press("Update", await findDialog());
  await dialogGone();
  expect(field.options.map(({ value }) => value)).toEqual(["Ramp", "Hearing loop", "Quiet room"]);
});

test("an event has its own contacts, or the brand's", async () => {
  const { sent } = await openScreen("/event/101/contact");
  await screen.findByText("help@lanternhall.example");
  await toggle("Use Brand Contacts");
  // One address is malformed and the other left empty, so both messages have to appear at once.
  await fill({ "Point of Contact Email for Kestrune Support": "mara" });
  await press("Save");
  await screen.findByText("Required");
  screen.getByText("Please enter a valid email address.");

  await fill({
    "Contact Email for Escalations": "a@b.example",
    "Point of Contact Email for Kestrune Support": "c@d.example",
  });
  await press("Save");
  await screen.findByText("Contacts saved");
  await toggle("Use Brand Contacts");
  await press("Save");
  // Just two requests: the invalid attempt sent none, and going back to the brand's contacts
  // clears both addresses with null.
  await waitFor(() =>
    expect(sent("PUT /api/events/101/support")).toEqual([
      { externalSupportEmail: "a@b.example", internalSupportEmail: "c@d.example" },
      { externalSupportEmail: null, internalSupportEmail: null },
    ]),
  );
});

test("an NFT contract is created with the wallet's address, deployed and updated", async () => {
  const account = `0x${"ab".repeat(20)}`;
  // Plays the browser's wallet, which answers any request with a list of one account. Its address
  // has to land in the form.
  vi.stubGlobal("ethereum", { isMetaMask: true, request: async () => [account] });
  // Registered before the page opens, so the global goes away even if a later step fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  const { world } = await openScreen("/event/101/nft");
  await fill({ "NFT Collection Name": "Winter Lights", "NFT Collection Symbol": "WL", "Token Name": "Ticket" });
  await press(/MetaMask/);
  await screen.findByDisplayValue(account);
  await press("Create contract");
  await press("Deploy contract");
  await press("Deploy contract", await findDialog());
  await screen.findByText("Broadcasting");

  // Moves the world's clock instead of waiting, which takes the deployment from "Broadcasting" to
  // "Deployed".
  world.clock.advance(10 * SECOND);
  await screen.findByText("Deployed");
  expect(screen.queryByText("Broadcasting")).toBeNull();
  await fill({ "Token Name": "Souvenir" });
  await press("Save changes");
  await screen.findByText("Token Details Update");
});
