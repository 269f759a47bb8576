/*
 * Drives the hub's screens against a local `World` and checks both what people read and what is
 * stored. The usual course is to prepare records, open a screen on them, press and fill by visible
 * names, and read the records back. What a colleague does is played by changing the records
 * between two steps, so a test first waits until the screen shows the earlier state. Two tables
 * call `countSms` and `ownStepOf` directly, without a screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, onTestFinished, test, vi } from "vitest";
import { setWhiteLabelConfig } from "@/kernel/frame/white-label";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { HOUR, MINUTE } from "../../../local-api/clock.ts";
import { emailTemplates } from "../../../local-api/messaging/email-templates.ts";
import { htmlOf } from "../../../local-api/messaging/letters.ts";
import { campaigns, createCampaign } from "../../../local-api/messaging/records.ts";
import { sendCampaign } from "../../../local-api/messaging/outbox.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { countSms } from "../sms-count";
import { ownStepOf } from "./messaging-records";

/**
 * The draft that many tests share. Its record has the id "1", which is what they ask
 * `campaigns(world)` for.
 */
const DRAFT = "/brand/10/messaging/campaigns/1";

// A plain text has room for 160 units in one part, or 153 in each of several. The euro sign takes
// two units, so 159 letters and one sign make 161 and need two parts. A sign isn't split between
// parts either: after 152 letters one unit is left, so the sign moves to part two with 151
// letters, and the last letter needs a third part, although 306 units would just fill two.
test.each([
  ["a".repeat(160), 1, undefined],
  ["a".repeat(161), 2, undefined],
  [`${"a".repeat(159)}€`, 2, undefined],
  ["a".repeat(306), 2, undefined],
  [`${"a".repeat(152)}€${"a".repeat(152)}`, 3, undefined],
  ["Я".repeat(70), 1, "Я"],
  [`${"a".repeat(69)}🎉`, 2, "🎉"],
  ["🎉".repeat(67), 3, "🎉"],
])("the parts of a text, %#", (text, segments, unicodeCharacter) => {
  // One character outside the plain alphabet brings the whole text down to 70 units, or 67 for
  // each of several parts. An emoji takes two: 69 letters and one emoji make 71, so two parts. Of
  // 67 emoji a part holds 33, which gives 33, 33 and 1.
  expect(countSms(text)).toMatchObject({ segments, unicodeCharacter });
});

test.each([
  ["their message", false],
  ["nothing but its status", true],
])("two people edit one draft, and neither loses a field, where the conflict brings %s", async (_, isBare) => {
  const { world, failNext } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await fill({ Name: "Mine" });
  // The colleague's save raises the version, while the screen still holds the one that it loaded.
  // That difference is what makes the next save a conflict.
  const row = campaigns(world).change("1", { subject: "Theirs", version: 2, updatedBy: "2" });
  // This conflict brings no record with it, only a message, so the page has to find out in another
  // way what the colleague saved.
  if (isBare) failNext("PATCH", { status: 409, message: "Conflict" });
  await press("Save changes");
  await screen.findByText(/Tobias Okafor saved changes/);
  await press("Save mine instead");
  await screen.findByText("Changes saved.");
  // The repeated save may carry only what was changed here. Sending the whole draft would put the
  // old subject back over "Theirs".
  expect(row).toMatchObject({ name: "Mine", subject: "Theirs" });
});

test("the group that one person saves instead of a colleague's is theirs alone", async () => {
  const world = new World();
  const audience = { type: "event_ticket_types", ticket_type_ids: [] };
  const { id } = createCampaign(world, { brandId: "10", event_id: "101", purpose: "service", audience });
  const { user } = await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await user.click(await screen.findByRole("checkbox", { name: "Press" }));
  // The colleague's group is of another type, one that has no `ticket_type_ids`, so the two can't
  // sensibly be merged.
  const row = campaigns(world).change(id, { audience: { type: "event_all" }, version: 2 });
  await press("Save changes");
  await press("Save mine instead");
  await screen.findByText("Changes saved.");
  // `toEqual` and not `toMatchObject`, so that a key left over from a mixture of both groups would
  // fail. One id is expected, for the one box that was ticked.
  expect(row?.audience).toEqual({ type: "event_ticket_types", ticket_type_ids: [expect.any(Number)] });
});

// Status and allowed actions decide together. A failed message gets `reopen` from either of two
// actions, while a draft that may be tested and sent but not saved has no step of its own, nor has
// a scheduled message that allows nothing.
test.each([
  ["draft", ["save", "test", "schedule", "send"], "update"],
  ["scheduled", ["unschedule", "duplicate"], "cancel"],
  ["failed", ["return_to_draft"], "reopen"],
  ["failed", ["reopen", "delete"], "reopen"],
  ["sent", ["archive"], undefined],
  ["draft", ["test", "send"], undefined],
  ["scheduled", [], undefined],
])("the own step of a %s message that allows %j", (status, allowedActions, step) => {
  expect(ownStepOf({ status, allowedActions })).toBe(step);
});

test("a draft is written and saved where the server has another word for that", async () => {
  const data = { id: 1, name: "Doors", status: "draft", allowed_actions: ["save", "test", "schedule", "send"] };
  const { sent } = await openScreen(DRAFT, {
    // The pattern ends right after the id, so longer addresses below the message aren't answered
    // with this. The record is sparse too: it has no version, subject or body, and the page must
    // still be able to edit it.
    before: ({ answerWith }) => answerWith(/^GET .*campaigns\/1$/, { data }),
  });
  await fill({ Name: "New" });
  await press("Save changes");
  await screen.findByText("Changes saved.");
  expect(sent("PATCH /api")).toMatchObject([{ name: "New" }]);
});

test("a message that a colleague sends meanwhile isn't offered to be saved", async () => {
  const { world } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await fill({ Name: "Mine" });
  // The draft is on screen and changed by now, so the page learns of the sending only through its
  // own save.
  sendCampaign(world, campaigns(world).find("1")!, { userId: "2" });
  world.clock.advance(MINUTE);
  await press("Save changes");
  await screen.findByText(/^Tobias Okafor sent this/);
  // The pattern covers the plain save as well as the one that a conflict offers. Neither could
  // succeed for a message that is sent.
  expect(screen.queryByRole("button", { name: /^Save (changes|mine)/ })).toBeNull();
  // The refused save must not empty the field. What was typed goes only with the "Discard" that
  // follows, and the copy is made after that.
  expect(screen.getByLabelText<HTMLInputElement>("Name").value).toBe("Mine");
  await press("Discard");
  await press("Duplicate");
  await screen.findByText("Copy made. You're now editing the copy.");
});

test("a message that a colleague has deleted can't be sent, and what was typed stays", async () => {
  const { world } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await fill({ Name: "Mine" });
  // The form already holds a change when the record goes, so it is the save that runs into the
  // missing message.
  campaigns(world).remove("1");
  await press("Save changes");
  await screen.findByText("We can't find this message");
  expect(screen.queryByRole("button", { name: "Send now" })).toBeNull();
  expect(screen.getByLabelText<HTMLInputElement>("Name").value).toBe("Mine");
});

test("a send whose answer is lost goes out once, and isn't offered again", async () => {
  const { world, failNext } = await openScreen(DRAFT);
  const send = "POST /api/brands/10/messaging/campaigns/1/send";
  await screen.findByText("Ready to go out");
  // Status 0 with `isCarriedOut` plays a request that the server acts on while its answer gets
  // lost. The page can't tell this from a failed send by the answer alone, and has to look at the
  // message again.
  failNext(send, { status: 0, isCarriedOut: true });
  await press("Send now");
  await press("Send now", await findDialog());
  await screen.findByText(/Sending now|sent this on/);
  expect(screen.queryByRole("button", { name: "Send now" })).toBeNull();
  world.clock.advance(MINUTE);
  const arrived = messagesOf(world).all(({ subject }) => subject.startsWith("Everything you need"));
  // Arrivals are held against the number of recipients that the campaign itself counted, so a
  // second delivery would show as a surplus.
  expect(arrived).toHaveLength(campaigns(world).find("1")!.stats!.recipients);
});

test("whoever sends what has gone out meanwhile reads that it's sent, not that nothing was", async () => {
  const { world } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await press("Send now");
  const question = await findDialog();
  // The question has to be filled in before the colleague sends, so that it was asked about a
  // message that hadn't gone out.
  await within(question).findByText(/^Winter Lights: Opening Night · /);
  sendCampaign(world, campaigns(world).find("1")!, { userId: "2" });
  await press("Send now", question);
  await screen.findByText(/Sending now|sent this on/);
  // Checked only after the state of the message is on screen; before that, the absence of the text
  // would prove nothing.
  expect(screen.queryByText(/^Nothing was sent/)).toBeNull();
});

test("the question before sending names the ticket types that were chosen", async () => {
  const world = new World();
  // A campaign stores the ids of its ticket types, so the dialog has to turn this one back into
  // the name "Balcony".
  const [balcony] = ticketTypes(world).all((type) => type.eventId === "101" && type.displayName === "Balcony");
  const audience = { type: "event_ticket_types", ticket_type_ids: [balcony!.id] };
  const about = { brandId: "10", event_id: "101", purpose: "service" } as const;
  const { id } = createCampaign(world, { ...about, subject: "Doors", body: "<p>Use the side door</p>", audience });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await screen.findByText("Ready to go out");
  await press("Send now");
  await within(await findDialog()).findByText("Balcony");
});

test("whoever writes to an add-on's holders sees which add-on a size belongs to", async () => {
  const world = new World();
  const about = { brandId: "10", event_id: "101", purpose: "service" } as const;
  const { id } = createCampaign(world, { ...about, audience: { type: "event_addon_holders" } });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await choose("Add-ons", "Winter Lights T-shirt: Medium");
  // `findAllByText`, because the chosen name may stand in more than one place. The size alone
  // wouldn't match, as the whole text is compared.
  await screen.findAllByText("Winter Lights T-shirt: Medium");
});

test.each([
  ["isn't published", "103", "brand_subscribers", /This event isn't published yet/],
  ["is cancelled", "102", "brand_fans_not_attending", /This event is cancelled/],
  ["sells by invitation only", "101", "brand_fans_not_attending", /Only people you invite can buy tickets/],
  ["is over", "107", "brand_fans_not_attending", /The end date has passed/],
  ["is over, to its own audience", "107", "event_opted_in", /The end date has passed/],
])(
  "whoever offers fans tickets for an event that %s reads so before the message goes",
  async (_, event_id, type, why) => {
    const world = new World();
    // Both changes are made for every row but matter only to those about 101 and 102. The rows
    // about 103 and 107 rest on what the world already says of these events.
    world.events.change("101", { flagInvitationsOnly: true });
    world.events.change("102", { flagCancelled: true });
    const about = { brandId: "10", event_id, purpose: "marketing", audience: { type } } as const;
    const { id } = createCampaign(world, { ...about, subject: "Come", body: "<p>Tickets are here: {event_url}</p>" });
    await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
    await screen.findByText(why);
    await press("Send now");
    // The reason is expected a second time, inside the question itself. Without `within`, the text
    // on the page behind would be enough to pass.
    await within(await findDialog()).findByText(why);
  },
);

test("those who asked to hear of tickets are told of them all, whatever else they agreed to", async () => {
  const world = new World();
  const about = { brandId: "10", event_id: "101", purpose: "service" } as const;
  const words = { subject: "Early Bird is on sale again", body: "<p>Come</p>" };
  const { id } = createCampaign(world, { ...about, ...words, audience: { type: "event_waiting_list_all" } });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await screen.findByText("Everything looks good.");
  // The same words passed without remark for the waiting list. Trying another kind has to explain
  // what is lost, namely that event information reaches everybody on the list.
  await choose("Kind of message", "Marketing");
  await screen.findByText(/^As event information, this reaches everybody/);
  await choose("Group", "Ticket holders who agreed to hear from you");
  await choose("Kind of message", "Event information");
  await choose("Group", "Everyone with a ticket");
  await press("Save changes");
  // For everyone with a ticket the same subject, about tickets on sale, does raise an objection.
  // The press is the check: without this button the test can't end.
  await press("Send as marketing");
});

test("a message keeps its kind whoever it goes to, and its group while another kind is tried", async () => {
  const world = new World();
  const audience = { type: "brand_subscribers" };
  const { id } = createCampaign(world, { brandId: "10", event_id: "101", purpose: "marketing", audience });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await choose("Group", "Specific email addresses");
  await screen.findByText("Enter the addresses above");
  // `getByText` throws where nothing matches, so this line is an assertion: the kind is still
  // marketing after the group has changed.
  screen.getByText(/^Announcements and offers/);
  await choose("Group", "Everyone who agreed to your emails");
  // This group doesn't go with event information, hence the request to choose one. Going back to
  // marketing has to restore the earlier group and not leave the field empty.
  await choose("Kind of message", "Event information");
  await screen.findByText("Choose who gets it");
  await choose("Kind of message", "Marketing");
  await screen.findByText("Everyone who agreed to your emails");
});

test("the marketing role is led to no previous page, which it may not open", async () => {
  const world = new World();
  const message = { brandId: "10", event_id: "101", name: "Doors", origin: "classic", status: "sent" } as const;
  const { id } = createCampaign(world, message);
  // Looks the link up on each call, because the screen is opened twice and a link from the first
  // time would be out of date.
  const addressOfRow = async () => (await screen.findByRole("link", { name: "Doors" })).getAttribute("href");
  await openScreen("/brand/10/messaging/campaigns", { world });
  expect(await addressOfRow()).toBe("/event/101/messaging/classic");
  // The same world and the same message, opened by another user: only the role can account for the
  // different address.
  await openScreen("/brand/10/messaging/campaigns", { world, as: USERS.marketing });
  expect(await addressOfRow()).toBe(`/brand/10/messaging/campaigns/${id}`);
});

test("a message from the previous page that couldn't be sent is corrected in the hub", async () => {
  const world = new World();
  const message = { brandId: "10", event_id: "101", name: "Thanks", subject: "Thanks", body: "Thanks" };
  // The empty list is what makes the sending fail, and what the hub later reports as a group in
  // which nobody could be reached.
  const audience = { type: "event_specific_emails", emails: [] };
  sendCampaign(world, createCampaign(world, { ...message, origin: "classic", audience }));
  world.clock.advance(MINUTE);
  const { user } = await openScreen("/event/101/messaging", { world });
  await user.click(await screen.findByRole("link", { name: "See what went wrong" }));
  await user.click(await screen.findByRole("link", { name: "Thanks" }));
  await screen.findByText(/Nobody in this group could be reached/);
  await press("Edit and try again");
  // The name can be filled in only once the message is editable again, so this also checks what
  // the button before it did.
  await fill({ Name: "Thank you all" });
  await press("Save changes");
  await screen.findByText("Changes saved.");
});

test.each(["/brand/10", "/event/101"])("the settings of %s have Mailchimp where the domain offers it", async (path) => {
  // The settings are kept by route pattern, so "/brand/10" becomes "/brand/:id/messaging". Without
  // the `g` flag `replace` changes the first number only, and each path has just one.
  setWhiteLabelConfig({ [`${path.replace(/\d+/, ":id")}/messaging`]: { appearance: { showMailchimpSection: true } } });
  // Runs when the test fails too, so that the setting doesn't carry over into the tests after it.
  onTestFinished(() => setWhiteLabelConfig({}));
  await openScreen(`${path}/messaging/settings`);
  await screen.findByRole("button", { name: "Connect Mailchimp" });
});

test("an approved suggestion is scheduled, and one for an automatic message leads to it", async () => {
  const { world } = await openScreen("/event/101/messaging");
  await press("Approve", await screen.findByRole("listitem", { name: /week to go/ }));
  await press("Approve", await findDialog());
  await screen.findByText("Suggestion approved");
  // An array in `toMatchObject` must also have the same length, so this says that exactly one
  // campaign came from a suggestion.
  expect(campaigns(world).all(({ suggestionId }) => !!suggestionId)).toMatchObject([{ status: "scheduled" }]);

  // This suggestion is for an automatic message, so what is awaited is the line that tells when
  // that one goes out, not another scheduled campaign.
  await press("Approve", await screen.findByRole("listitem", { name: /Remind ticket holders/ }));
  await press("Approve", await findDialog());
  await screen.findByText(/1 day before the event starts · Winter Lights/);
});

test("whoever approves a suggested text reads what it costs", async () => {
  const proposal = { channel: "sms", purpose: "marketing", sms_body: "a".repeat(161), send_at: "2099-01-02T10:00:00Z" };
  const suggestions = [{ id: 1, title: "One week to go", estimated_audience: 2000, proposal }];
  await openScreen("/event/101/messaging", {
    before: ({ answerWith }) => answerWith(/GET .*messaging\/overview/, { data: { suggestions } }),
  });
  await press("Approve", await screen.findByRole("listitem", { name: "One week to go" }));
  // 161 letters make two parts, so 2,000 people get 4,000 parts, and £160 for these is 4p each.
  // Counting one part a person would show £80.
  await within(await findDialog()).findByText(/Estimated cost: £160\.00$/);
});

test("a suggestion that is edited first is a draft, and is still scheduled for the time that it named", async () => {
  const { world } = await openScreen("/event/101/messaging");
  await press("Review and edit", await screen.findByRole("listitem", { name: /week to go/ }));
  await screen.findByText(/^Saved as a draft/);
  const [draft] = campaigns(world).all(({ suggestionId }) => !!suggestionId);
  // Opened afresh by its id, so the proposed time has to come from the stored draft and not from
  // what the first screen remembered.
  await openScreen(`/event/101/messaging/campaigns/${draft!.id}`, { world });
  await screen.findByText("Ready to go out");
  await press("Schedule");
  await press("Schedule", await findDialog());
  await screen.findByText(/Goes out on/);
  const [{ scheduledAt } = {}] = campaigns(world).all(({ suggestionId }) => !!suggestionId);
  // `scheduledAt` is in milliseconds and the unary plus turns the date into the same. Rounding
  // takes up the little time that the steps themselves use. If no campaign were found, the default
  // above would lead to `NaN` here and the check would fail.
  expect(Math.round((scheduledAt! - +world.now()) / HOUR)).toBe(48);
});

test("whoever approves a suggested reminder after its moment reads that nothing goes out", async () => {
  const world = new World();
  // The reminder belongs one day before the start. With a start only six hours ahead, that moment
  // lies 18 hours back.
  const tonight = new Date(+world.now() + 6 * HOUR).toISOString();
  // Brings the date into the form that events are stored in: "2027-01-27T18:00:00.000Z" is cut
  // after 19 characters and its T replaced, which gives "2027-01-27 18:00:00".
  world.events.change("101", { startDate: tonight.slice(0, 19).replace("T", " ") });
  await openScreen("/event/101/messaging", { world });
  await press("Approve", await screen.findByRole("listitem", { name: /Remind ticket holders/ }));
  await screen.findByText(/this moment has already passed, so nothing goes out/);
});

test("a message that is saved as a template starts another, for the same people", async () => {
  const { user, world } = await openScreen(DRAFT);
  await press("Save as template");
  await fill({ Name: "Door times" }, await findDialog());
  await press("Save template");
  await screen.findByText("Template saved.");
  await user.click(screen.getByRole("link", { name: "Back to messages" }));
  await press("New email");
  await press("Use this", await within(await findDialog()).findByRole("listitem", { name: "Door times" }));
  await screen.findByRole("heading", { level: 1, name: "Door times" });
  // `at(-1)` takes the campaign that was added last. Its kind and group were chosen nowhere in
  // this test, so they can only have come along with the template.
  expect(campaigns(world).all().at(-1)).toMatchObject({ purpose: "service", audience: { type: "event_all" } });
});

test("an email made of an uploaded design goes out as that design", async () => {
  const world = new World();
  // A whole document with a style of its own, not a fragment as the plain editor writes it. This
  // is what has to come through unchanged.
  const body = "<html><style>p{color:red}</style><p>Hi {first_name}</p></html>";
  emailTemplates(world).change("1010", { body, previewKey: "key" });
  await openScreen("/event/101/messaging/templates", { world });
  await press("Use this", await screen.findByRole("listitem", { name: "Friends and family" }));
  await screen.findByText(/This is a finished design/);
  expect(screen.queryByRole("button", { name: "Change design" })).toBeNull();
  // Compared as a whole, so neither the style rule nor the unfilled `{first_name}` may be touched
  // between the template and the mail.
  expect(htmlOf(world, campaigns(world).all().at(-1)!)).toBe(body);
});

test.each([
  ["/event/101", "Thank you for coming", "event_checked_in"],
  ["/event/101", "Last chance", "brand_fans_not_attending"],
  // Its event is still to be chosen.
  ["/brand/10", "Thank you for coming", "event_checked_in"],
  ["/brand/10", "Last chance", "brand_fans_not_attending"],
])("at %s, “%s” starts as a message for the group %s", async (place, name, type) => {
  const { world } = await openScreen(`${place}/messaging/templates`);
  // Templates can share a name, so all matches are fetched and the first is used.
  const [template] = await screen.findAllByRole("listitem", { name });
  await press("Use this", template);
  await screen.findByRole("heading", { level: 1, name });
  expect(campaigns(world).all().at(-1)!.audience).toMatchObject({ type });
});

test.each([
  ["101", "brand_fans_not_attending"],
  // It is over.
  ["107", "event_opted_in"],
])("what Orin designs for event %s starts as an email for the group %s", async (eventId, type) => {
  const { world } = await openScreen(`/event/${eventId}/messaging/overview`);
  await press("New email");
  await press(/^Let Orin design it/, await findDialog());
  await screen.findByRole("heading", { level: 1, name: "New email" });
  expect(campaigns(world).all().at(-1)!.audience).toMatchObject({ type });
});

test("a newsletter is for those who agreed to news, also where an event is postponed and everybody must hear of that", async () => {
  const world = new World();
  world.events.change("101", { flagPostponed: true });
  // `find` hands out the stored record, so assigning to it changes the template in the world. This
  // has to happen before the screen loads its list.
  Object.assign(emailTemplates(world).find("1010")!, { category: "newsletter" });
  await openScreen("/event/101/messaging/templates", { world });
  // Looks for the item on whatever is open, so it serves the page of templates first and the
  // editor's choice of templates later.
  const use = async () => press("Use this", await screen.findByRole("listitem", { name: "Friends and family" }));
  await use();
  await screen.findByText("Ticket holders who agreed to hear from you");
  expect(campaigns(world).all().at(-1)).toMatchObject({ purpose: "marketing", audience: { type: "event_opted_in" } });

  await openScreen("/event/101/messaging/overview", { world });
  await press("New email");
  await press(/^Start from a blank message/);
  // Shows what the postponement does by itself: a blank message starts for everyone with a ticket.
  // Only against that does the change of group below prove that the newsletter decides.
  await screen.findByText("Everyone with a ticket");
  await press("Use a template");
  await use();
  await screen.findByText("Ticket holders who agreed to hear from you");
});

test("a newsletter takes the place of event information for chosen ticket types, and is saved as a newsletter", async () => {
  const world = new World();
  Object.assign(emailTemplates(world).find("1010")!, { category: "newsletter" });
  const audience = { type: "event_ticket_types", ticket_type_ids: ["1"] };
  const { id } = createCampaign(world, { brandId: "10", event_id: "101", purpose: "service", audience });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await press("Use a template");
  await press("Use this", await screen.findByRole("listitem", { name: "Friends and family" }));
  await press("Save changes");
  await screen.findByText("Changes saved.");
  // The kind follows the template, while the group stays as it was, chosen ticket types included.
  expect(campaigns(world).find(id)).toMatchObject({ purpose: "marketing", audience });
  await press("Save as template");
  within(await findDialog()).getByText("Newsletter");
  await press("Cancel", await findDialog());

  await press("Use a template");
  await press("Use this", await screen.findByRole("listitem", { name: "See you soon" }));
  // The first template met an empty message and was used at once. Now there is text to lose, so
  // the second one has to be confirmed.
  await press("Replace message");
  await press("Save changes");
  // Polls the record, because the "Changes saved." of the first save may still be on screen and
  // would end a wait for that text too early.
  await waitFor(() => expect(campaigns(world).find(id)).toMatchObject({ purpose: "service", audience }));
});

test("what Orin writes once she is told what it is about takes the place of her first draft", async () => {
  await openScreen("/event/101/messaging/overview");
  await press("New email");
  await press(/^Let Orin design it/, await findDialog());
  // The first draft must have arrived before the brief is written; otherwise there would be
  // nothing whose place the second could take.
  await screen.findByDisplayValue(/We'd love to see you/);
  const brief = "We start at half past six.";
  await fill({ "What is it about?": brief });
  await press("Design this email");
  // The field is looked up again on every try. Its value being the brief is the sign that the
  // second draft is in, as the first was made without one.
  await waitFor(() => expect(screen.getByLabelText("Preview text")).toHaveProperty("value", brief));
});

test("Orin's draft for a message that was written before is used whole, and is called ready to read only then", async () => {
  await openScreen(DRAFT);
  // These two changes make it a message that somebody wrote, so the new draft may only be offered
  // and not put in by itself.
  await fill({ "Subject line": "We start at six", "Preview text": "We start at six." });
  const brief = "We start at half past six.";
  await fill({ "What is it about?": brief });
  await press("Design this email");
  await screen.findByRole("button", { name: "Use her draft" });
  // Asked once the offer is there, which means that the draft has arrived and the notice is held
  // back on purpose until it is used.
  expect(screen.queryByText(/^Orin's draft is ready/)).toBeNull();
  await press("Use her draft");
  await screen.findByText(/^Orin's draft is ready/);
  expect(screen.getByLabelText("Preview text")).toHaveProperty("value", brief);
  expect(screen.getByLabelText("Subject line")).not.toHaveProperty("value", "We start at six");
});

test("a message that is filled from other templates goes to each one's people, until its group is chosen", async () => {
  await openScreen("/event/101/messaging/templates");
  await press("Use this", (await screen.findAllByRole("listitem", { name: "Last chance" }))[0]);
  await screen.findByText("Fans who haven't bought for this event yet");
  async function use(name: string) {
    await press("Use a template");
    await press("Use this", await within(await findDialog()).findByRole("listitem", { name }));
    // The question comes only in some of the rounds, so `queryByRole` is used, which gives null
    // where the others would throw.
    const question = screen.queryByRole("dialog", { name: "Replace your message?" });
    if (question) await press("Replace message", question);
    // The subject shows that the template is in. Going on sooner could open the next choice while
    // the last is still being applied.
    await screen.findByDisplayValue(`${name}: {event_name}`);
  }
  await use("Thank you for coming");
  await screen.findByText("People who came");
  await use("Last chance");
  await screen.findByText("Fans who haven't bought for this event yet");
  await use("Last chance");
  await use("Thank you for coming");
  // The templates were, in order: Last chance, Thank you, Last chance, Last chance, Thank you. The
  // first undo leads back to the fans and the second already to those who came, so using the same
  // template twice in a row leaves no step of its own.
  for (const group of ["Fans who haven't bought for this event yet", "People who came"]) {
    await press("Undo");
    await screen.findByText(group);
  }
  // From here on the group is somebody's own choice, and the template that follows may change the
  // text but not the group.
  await choose("Group", "Everyone on the waiting list");
  await use("Last chance");
  await screen.findByText("Everyone on the waiting list");
});

test("a message is scheduled, and once that is cancelled it is a draft again that keeps its time", async () => {
  const { world } = await openScreen(DRAFT);
  await press("Schedule");
  await fill({ "Date and time": "28 January 2027 10:00" });
  await press("Schedule", await findDialog());
  await screen.findByText(/Goes out on/);
  await screen.findByTitle("Preview of the email");
  // The preview is awaited first, so the field is missing because the message is scheduled and not
  // because the page is still loading.
  expect(screen.queryByLabelText("Subject line")).toBeNull();
  await press("Cancel schedule");
  await screen.findByText("Ready to go out");
  expect(campaigns(world).find("1")).toMatchObject({ status: "draft", scheduledAt: undefined });
  await press("Schedule");
  // The record has lost its `scheduledAt`, yet the dialog proposes the earlier time. The field
  // writes the month in its own way, so "28 January" reads back as "28 Jan".
  expect(await screen.findByLabelText(/Date and time/)).toHaveProperty("value", "28 Jan 2027 10:00");
});

test("a message is scheduled, and a draft again, where the server answers without a body", async () => {
  await openScreen(DRAFT, { answersWritesEmpty: true });
  await press("Schedule");
  await fill({ "Date and time": "28 January 2027 10:00" });
  await press("Schedule", await findDialog());
  await press("Cancel schedule");
  await screen.findByText("Ready to go out");
  // An empty answer to a write that succeeded must not be taken for a doubtful one; the page has
  // to read the new state for itself.
  expect(screen.queryByText(/may have been saved/)).toBeNull();
});

test("the builder stays open until a picture has arrived", async () => {
  const { world } = await openScreen(DRAFT);
  await press("Open the visual builder");
  await press("Add Picture");
  // Kept before the stub takes over, as a call to `fetch` from within the stub would end up in the
  // stub again.
  const reach = fetch;
  let free = () => {};
  // The function given to a promise runs at once, so `free` is the real release before anything
  // can call it. Until then the upload hangs and everything else passes through.
  const isFree = new Promise<void>((resolve) => (free = resolve));
  vi.stubGlobal("fetch", async (address: string | URL, init?: RequestInit) => {
    if (String(address).endsWith("/uploads")) await isFree;
    return reach(address, init);
  });
  await chooseFile("poster.png", "png");
  await press("Done");
  // The first "Done" is refused while the upload hangs. Closing then would leave a picture without
  // an address in the design.
  await screen.findByText("Wait until the file is uploaded.");
  free();
  await screen.findByDisplayValue(/poster/);
  await press("Done");
  await press("Save changes");
  await screen.findByText("Changes saved.");
  expect(JSON.stringify(campaigns(world).find("1")!.design_document)).toMatch(/poster/);
});

test("a message that can't be started says so once, and the dialog stays", async () => {
  const { failNext } = await openScreen("/brand/10/messaging/campaigns");
  await press("New text");
  // Set once the dialog is open, and good for a single request: the first press fails and the
  // second, otherwise the same, goes through.
  failNext("POST /api/brands/10/messaging/campaigns", { status: 422, fields: { name: "No room" } });
  await press(/Start from a blank message/);
  await screen.findByText("No room");
  await press(/Start from a blank message/);
  await screen.findByLabelText("Text message");
});

test("whoever texts an event's ticket holders reads that some have given no number", async () => {
  await openScreen("/event/101/messaging/campaigns");
  await press("New text");
  await press(/Start from a blank message/);
  await screen.findByText(/^A text reaches only people who gave a mobile number/);
});

test.each([
  [
    "/campaigns?",
    { data: [], meta: { classic_history: "importing" } },
    "",
    /bringing in the emails/,
    /Everything you need/,
  ],
  ["/audience-estimate", { data: { count: null } }, "/1", "Counting people…", "About 203 people right now"],
])("the page asks %s again while the server is at work", async (path, busy, page, meanwhile, then) => {
  let isAtWork = true;
  // `reach` is read when a request is made and not when this function is written, so it may be
  // declared below. Only addresses that contain `path` get the busy answer, and only while
  // `isAtWork` holds.
  const answer = (address: string | URL, init?: RequestInit) =>
    isAtWork && String(address).includes(path) ? Promise.resolve(Response.json(busy)) : reach(address, init);
  let reach = fetch;
  // Takes `fetch` anew when `openScreen` calls it, so that the stub wraps whatever is in place at
  // that moment.
  const before = () => {
    reach = fetch;
    vi.stubGlobal("fetch", answer);
  };
  await openScreen(`/brand/10/messaging/campaigns${page}`, { before });
  await screen.findByText(meanwhile);
  // Nothing is pressed or reloaded after this, so the final text can only appear if the page asks
  // again by itself.
  isAtWork = false;
  await screen.findByText(then);
});

test("messages about evenings of one name say which evening", async () => {
  const world = new World();
  // Both events get one name and differ in the day alone. `Object.entries` gives the number keys
  // as strings, which is how the ids are written elsewhere.
  for (const [id, day] of Object.entries({ 101: "2099-01-02", 102: "2099-01-03" }))
    world.events.change(id, { displayName: "Club night", startDate: `${day} 19:00:00` });
  await openScreen("/brand/10/messaging/campaigns", { world });
  await screen.findByRole("row", { name: /^Briefing for the team.*Club night · 2 Jan 2099/ });
});

test("300 messages are searched on the server", async () => {
  const world = new World();
  for (let place = 1; place <= 300; place++) createCampaign(world, { brandId: "10", name: `Letter ${place}` });
  const { user } = await openScreen("/brand/10/messaging/campaigns", { world });
  // Typed in small letters although the names have a capital, so the search has to ignore case as
  // well.
  await user.type(await screen.findByPlaceholderText("Search by name or subject"), "letter 287");
  await screen.findByRole("link", { name: "Letter 287" });
});

test("a template is switched off, and a text template is created and deleted", async () => {
  const { user } = await openScreen("/brand/10/messaging/templates");
  // Hides the imported `choose` within this test. It opens the menu of a list item, taken to be
  // the last of its buttons, and picks an action from it.
  async function choose(name: string, action: string) {
    await user.click(
      within(await screen.findByRole("listitem", { name }))
        .getAllByRole("button")
        .at(-1)!,
    );
    await user.click(await screen.findByRole("menuitem", { name: action }));
  }
  await choose("Press", "Switch off");
  await screen.findByText(/"Press" is switched off/);
  await user.click(screen.getByRole("tab", { name: "Texts" }));
  await press("New text template");
  await fill({ Name: "Late doors", "Text message": "Doors open later." }, await findDialog());
  await press("Save template");
  await screen.findByText("Template saved.");
  await choose("Late doors", "Delete");
  await press("Delete", await findDialog());
  await screen.findByText("Template deleted.");
});

test("what somebody types in a template stays when a teammate deletes it", async () => {
  const { world } = await openScreen("/event/101/messaging/templates/1010");
  await fill({ Name: "Friends" });
  emailTemplates(world).remove("1010");
  await press("Save template");
  // The selector accepts the message only inside the form, that is, next to what was typed and not
  // on a page that has replaced it.
  await screen.findByText("This template doesn't exist", { selector: "form *" });
  expect(screen.getByLabelText("Name")).toHaveProperty("value", "Friends");
});

test("what is written in the plain editor is kept, also where the server leaves out that there are no blocks yet", async () => {
  const world = new World();
  // A design document with settings but no list of blocks. A typed body is only sent for a draft
  // without a design, so this one has to count as none, or the text would be lost in the save.
  const { id } = createCampaign(world, { brandId: "10", design_document: { settings: {} } });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await press("First name");
  await press("Save changes");
  await screen.findByText("Changes saved.");
  expect(htmlOf(world, campaigns(world).find(id)!)).toContain("{first_name}");
});

test("a picture in the plain editor and a link to the event's page are in the mail", async () => {
  const world = new World();
  const { id } = createCampaign(world, { brandId: "10", event_id: "101" });
  await openScreen(`/brand/10/messaging/campaigns/${id}`, { world });
  await press("Link");
  await fill({ "Link address": "{event_url}" });
  await userEvent.keyboard("{Enter}");
  const picture = new File(["png"], "poster.png", { type: "image/png" });
  await userEvent.upload(document.querySelector<HTMLElement>("input[accept='image/*']")!, picture);
  // The picture needs the address that the upload gives it. Saving before the source starts with
  // "http" could store the mail without it.
  await waitFor(() => expect(document.querySelector(".rich-text img[src^=http]")).not.toBeNull());
  await press("Save changes");
  await screen.findByText("Changes saved.");
  const html = htmlOf(world, campaigns(world).find(id)!);
  // The tag must stay in the link as it was typed, because the address is only filled in for the
  // mail itself.
  expect(html).toContain('<a href="{event_url}"');
  expect(html).toMatch(/<img src="http[^"]+poster[^"]*"/);
  await press("Visual builder");
  await press("Open the visual builder");
  // The builder starts from the text of the plain editor, so the same picture has to turn up there
  // inside a block.
  await waitFor(() => expect(document.querySelector("[data-designer-block] img[src*=poster]")).not.toBeNull());
});

test("a template asks before it takes the place of a written message", async () => {
  const { user } = await openScreen(DRAFT);
  await screen.findByText("Ready to go out");
  await press("Use a template");
  const [use] = await within(await findDialog()).findAllByRole("button", { name: /^Use/ });
  await user.click(use!);
  await press("Cancel", await screen.findByRole("dialog", { name: "Replace your message?" }));
  await press("Close", await findDialog());
  // Looking at a template and cancelling must leave the form as it was; a draft marked as changed
  // would mean that the template had been applied already.
  expect(screen.queryByText("Unsaved changes")).toBeNull();
});

test("an email about a run of performances that is postponed until further notice is for everybody with a ticket, and offers no date", async () => {
  const world = new World();
  world.events.change("101", { flagPostponed: true, flagTimeSlotsEnabled: true });
  await openScreen("/event/101/messaging", { world });
  await press("New email");
  await press(/Start from a blank message/);
  await screen.findByLabelText("Subject line");
  await press("Plain editor");
  await screen.findByRole("button", { name: "Venue" });
  // "Venue" is awaited first, to show that the tags are there at all. The date is on offer until
  // the event has loaded and its day proves unknown, so its absence has to be polled and not asked
  // once.
  await waitFor(() => expect(screen.queryByRole("button", { name: "Event date" })).toBeNull());
  expect(campaigns(world).all().at(-1)).toMatchObject({ purpose: "service", audience: { type: "event_all" } });
});
