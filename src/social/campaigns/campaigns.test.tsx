/*
 * Drives the campaign and saved-message pages through a rendered screen, as a user would, against
 * the local API. Most tests open a page, press through its dialogs and wait for the texts that
 * tell the outcome. Where a special state or failure is needed, it is set up before the press that
 * meets it: by changing the `World`, by a prepared answer, or by `failNext`. Some also look past
 * the screen, at the stored campaign or the bodies that were sent.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { campaigns } from "../../../local-api/social/campaigns/campaigns.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/campaigns";

test("a friend group is messaged: chosen, saved, started once asked, paused and cancelled", async () => {
  const { world, user } = await openScreen(PAGE);
  await press("New campaign");
  const form = await findDialog();
  await fill({ Name: "Bring a friend" }, form);
  await user.click(within(form).getByRole("radio", { name: /whole friend groups/ }));
  await choose("Send from", /@lanternhall\) · Instagram/, form);
  await user.click((await within(form).findAllByRole("checkbox", { name: /5 people/ }))[0]!);
  // Moves to another account and back on purpose. The group chosen before belongs to the Instagram
  // account and has to be forgotten by the change, which "0 groups selected" proves after the
  // return; so it is ticked a second time.
  await choose("Send from", /@lanternhall\) · Facebook/, form);
  await within(form).findByText("We haven't found the friend groups of this account yet.");
  await choose("Send from", /@lanternhall\) · Instagram/, form);
  await within(form).findByText("0 groups selected");
  await user.click((await within(form).findAllByRole("checkbox", { name: /5 people/ }))[0]!);
  await fill({ Message: "Hi {first_name}, see you soon!" }, form);
  await press("Save as draft", form);

  // The new campaign opens by itself once it is saved, and its id goes into the address. Waiting
  // for that first keeps `findDialog` from picking up the form that is about to close.
  await waitFor(() => expect(location.search).toContain("campaign_id="));
  const detail = await findDialog();
  await press("Start sending", detail);
  // The button in the detail and the one in the question have the same label, so each press names
  // the dialog it is meant for.
  await press("Start sending", await screen.findByRole("dialog", { name: "Start sending?" }));
  await screen.findByText("Campaign started");
  await press("Pause", detail);
  await within(detail).findByText("Paused");
  await press("Cancel campaign", detail);
  await press("Cancel campaign", await screen.findByRole("dialog", { name: "Cancel campaign?" }));
  await within(detail).findByText("Cancelled");
  // Looks into the local API's own store, to show that the cancelling got there and didn't just
  // change the screen. The campaign made last is the last in the list.
  expect(campaigns(world).all().at(-1)).toMatchObject({ status: "cancelled", name: "Bring a friend" });
});

test("a campaign that the platform starts without a word about it has started", async () => {
  const { answerWith, user } = await openScreen(PAGE);
  // The launch succeeds but brings no campaign along, so the page must not rely on finding one in
  // the answer.
  answerWith(/POST .*\/launch$/, { data: null });
  await press(/^More actions/, await rowOf("Bring your friends to the opening night"));
  await user.click(await screen.findByRole("menuitem", { name: "Start sending" }));
  await press("Start sending", await findDialog());
  await screen.findByText("Campaign started");
});

test("a campaign for an event that isn't published says so before it starts", async () => {
  const world = new World();
  // Has to happen before the screen opens, so that the page loads the event as unpublished from
  // the start.
  world.events.change("101", { status: "unpublished" });
  const { user } = await openScreen(PAGE, { world });
  const name = "Bring your friends to the opening night";
  await press(/^More actions/, await rowOf(name));
  await user.click(await screen.findByRole("menuitem", { name: "Start sending" }));
  await within(await findDialog()).findByText(/^This event isn't published yet/);
  // The number of people has to begin with 1 to 9, so a question that shows 0 fails here.
  within(await findDialog()).getByText(/^Bring your friends to the opening night People: [1-9]/);
  await press("Not yet", await findDialog());
  await user.click(screen.getByText(name));
  // The same notice must stand in the campaign's detail, not just in the question before the
  // start.
  await within(await findDialog()).findByText(/^This event isn't published yet/);
});

test("a pause that the server refuses is taken back, and a campaign that is gone says so", async () => {
  const { failNext } = await openScreen(`${PAGE}?campaign_id=5`);
  const detail = await findDialog();
  await within(detail).findByText("Waiting to start");
  // Arranged before the press, as it applies to the next matching request. The server's message is
  // expected on the screen word for word.
  failNext("campaigns/5/pause", { status: 422, message: "The network is down" });
  await press("Pause", detail);
  await screen.findByText("The network is down");
  // After the refusal the campaign must read as queued again, even if it was shown as paused in
  // the meantime.
  await within(detail).findByText("Waiting to start");
  // An id that the local data doesn't hold leads to a message instead of an empty dialog.
  await openScreen(`${PAGE}?campaign_id=999`);
  await screen.findByText("We could not open this item");
});

test("a saved message can be written, and started from", async () => {
  await openScreen("/brand/10/social/templates");
  await press("New message");
  const form = await findDialog();
  // The preview fills in `{first_name}` with some word, but has to leave `{date}` and `{keyword}`
  // standing as they were typed.
  await fill({ Name: "Winter", Message: "Hi {first_name}, it's snowing on {date}, {keyword}" }, form);
  // Only an automatic answer knows these two.
  await within(form).findByText(/^Hi \w+, it's snowing on \{date\}, \{keyword\}$/);
  await press("Save", form);
  await screen.findByText("Message saved");
  await openScreen(PAGE);
  await press("New campaign");
  // Starts from a template that was there before, not from "Winter". Its text has to arrive in the
  // message field with the placeholders still unfilled.
  await choose("Start from a saved message", "First to know");
  await screen.findByDisplayValue(/^Hi \{first_name\}, tickets for \{event_name\} are out/);
});

test("a saved message whose answer was lost can be saved again", async () => {
  const { user, failNext, sent } = await openScreen("/brand/10/social/templates");
  await user.click(await screen.findByText("First to know"));
  const form = await findDialog();
  await fill({ Name: "First of all" }, form);
  // The change is carried out on the server, but its answer doesn't arrive, so the page sees a
  // failure and keeps the form open with an alert.
  failNext("PATCH", { status: 0, isCarriedOut: true });
  await press("Save", form);
  await within(form).findByRole("alert");
  await press("Save", form);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // Putting the bodies into a set leaves one entry only if they are all equal: the second try has
  // to send exactly what the first one did.
  expect(new Set(sent("PATCH").map((body) => JSON.stringify(body)))).toHaveLength(1);
});
