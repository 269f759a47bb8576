/*
 * Drives the classic messaging pages the way a user does, by labels and button names, against a
 * local API with its own world and clock. Outcomes are checked on the screen, in the requests the
 * page sent, and in what the world holds afterwards. The tests cover sending and repeating emails,
 * texts, the Mailchimp connection and templates. Rollout flags and white-label settings are shared
 * by the whole module, so they are put back after each test.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { strToU8, zipSync } from "fflate";
import { afterEach, expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import { setWhiteLabelConfig } from "@/kernel/frame/white-label";
import { choose, chooseFile, fill, findDialog, openScreen, press, type OpenScreen } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { emailTemplates } from "../../../local-api/messaging/email-templates.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { BLANK_SMS, smsBodyOf } from "./sms/sms-draft";

const SEND = "POST /api/messaging/send_email";
/**
 * Read when the module loads, before a test can change it, so this is the value to go back to.
 */
const flagsOff = appConfig.ROLLOUT_FLAGS_OFF;
afterEach(() => {
  appConfig.ROLLOUT_FLAGS_OFF = flagsOff;
  setWhiteLabelConfig({});
});

/**
 * The click gives the editor focus, and the paste then goes to whatever has it. Pasting delivers
 * the text in one step, which matters for the 481-character case.
 */
async function write({ user }: OpenScreen, label: string, text: string) {
  await user.click(await screen.findByRole("textbox", { name: label }));
  await user.paste(text);
}
const agree = async ({ user }: OpenScreen) =>
  user.click(await screen.findByRole("checkbox", { name: /not for marketing/ }));
/**
 * A composer and its review both have a button called "Send Email", so the press has to be limited
 * to one dialog by name.
 */
const pressIn = async (dialog: string | RegExp, button: string) =>
  press(button, await screen.findByRole("dialog", { name: dialog }));

// The first press leaves the disclaimer unticked. The form must stop there with "Required", before
// the review is opened.
test("an e-mail from a template waits for the disclaimer, and goes once although its answer is lost", async () => {
  const page = await openScreen("/event/101/messaging/classic");
  await press("New Email");
  await choose("Audience", "Event team members");
  await press("Select from Email Templates");
  await press("Select: Press");
  await pressIn(/Winter Lights/, "Send Email");
  await screen.findByText("Required");
  expect(screen.queryByRole("dialog", { name: "Review Email" })).toBeNull();

  await agree(page);
  // The request is carried out but its answer never arrives, so the page sees a failure although
  // the email was accepted. This is the case in which a user would press send again.
  page.failNext(SEND, { status: 0, isCarriedOut: true });
  await pressIn(/Winter Lights/, "Send Email");
  await pressIn("Review Email", "Send Email");
  await waitFor(() => expect(screen.queryByRole("dialog", { name: "Review Email" })).toBeNull());
  // The composer is still open with the same draft, so this second round repeats the same email.
  await pressIn(/Winter Lights/, "Send Email");
  await pressIn("Review Email", "Send Email");
  await screen.findByText("Your email is on its way");
  await within(await screen.findByRole("table", { name: "Email Messaging" })).findByText("Your press invitation");

  // Time moves on by a minute before the messages are counted, so a second copy that goes out
  // within that minute would be noticed.
  page.world.clock.advance(MINUTE);
  // Two requests but one message: the repeat must be recognised as the same email. Checking the
  // requests as well proves that the second one really reached the API.
  expect(page.sent(SEND)).toHaveLength(2);
  const got = messagesOf(page.world).all(
    ({ to, subject }) => to === USERS.owner.email && subject === "Your press invitation",
  );
  expect(got).toHaveLength(1);
});

test("a finished design can't be typed into, until its layout is given up", async () => {
  const page = await openScreen("/event/101/messaging/classic");
  // The template becomes a whole document before the composer opens. A fragment would go straight
  // to the editor, and there would be no "Edit text only" button to press.
  emailTemplates(page.world).change("1010", { body: "<html><style>p{color:red}</style><p>Hi</p></html>" });
  await press("New Email");
  await press("Select from Email Templates");
  await press("Select: Friends and family");
  await press("Edit text only");
  // The question's confirm button has the same name as the button that opened it, hence the search
  // inside the dialog.
  await pressIn("Edit the text only?", "Edit text only");
  const editor = await screen.findByRole("textbox", { name: "Message" });
  // An exact match, so style text left in the content, as in "p{color:red}Hi", would fail here.
  expect(editor.textContent).toBe("Hi");
});

test("an event that is long over is closed to all but staff", async () => {
  await openScreen("/event/108/messaging/classic");
  await screen.findByText(/Messaging is unavailable for events that ended more than 120 days ago/);
  // The `:disabled` selector asks for the effective state, which also covers a button disabled by
  // a surrounding fieldset.
  expect(screen.getByRole("button", { name: "New Email" }).matches(":disabled")).toBe(true);
  // The same event is opened again as staff. The notice reads differently, and the composer can be
  // opened.
  await openScreen("/event/108/messaging/classic", { as: USERS.platformStaff });
  await screen.findByText(/you can still send as staff/);
  await press("New Email");
});

// 481 characters is one over the limit, and no audience is chosen. Both errors must appear after
// the same press, so neither check may hide the other.
test("a text needs an audience and at most 480 characters", async () => {
  const page = await openScreen("/event/101/messaging/sms");
  await press("Send SMS");
  await write(page, "Event Message", "a".repeat(481));
  await pressIn("Send SMS", "Send SMS");
  await screen.findByText("Maximum character count exceeded");
  await screen.findByText("481/480");
  await screen.findByText(/required/i);
});

// A text carries no links, so an address is written after the link's words. It is left out when
// the words already name it, as with "hall.example", and `mailto:` is dropped. Paragraphs end up
// on separate lines.
test.each([
  [
    '<p>Tickets <a href="https://hall.example/t">here</a></p><p>See you</p>',
    "Tickets here https://hall.example/t\nSee you",
  ],
  ['<p><a href="https://hall.example/">hall.example</a></p>', "hall.example"],
  ['<p><a href="mailto:box@hall.example">Write to us</a></p>', "Write to us box@hall.example"],
])("the text %s is sent with the addresses of its links", (SMSBodyTags, content) => {
  expect(smsBodyOf({ ...BLANK_SMS, SMSBodyTags }).content).toBe(content);
});

// The "&" in the message would show up as an entity if HTML were sent in place of plain text.
test("a text goes as plain text to the holders of all add-ons", async () => {
  const page = await openScreen("/event/101/messaging/sms");
  await press("Send SMS");
  await choose(/Audience/, "Holders of specific add-ons");
  await write(page, "Event Message", "Bar & doors at 7");
  // Waits until add-ons are listed and ticked. Nothing in the test ticks them, so they must be
  // chosen from the start, and sending earlier could miss them.
  await screen.findAllByRole("checkbox", { checked: true });
  await pressIn("Send SMS", "Send SMS");
  await within(await screen.findByRole("dialog", { name: "Review SMS" })).findByText(/Cloakroom/);
  await pressIn("Review SMS", "Send SMS");
  await screen.findByText("Successfully sent!");
  expect(page.sent("POST /api/events/101/relationships/sms_messages")).toMatchObject([
    { content: "Bar & doors at 7", scope: "add_on_holders", scopeData: { add_on_holders_ids: expect.any(Array) } },
  ]);
});

// The answers differ in shape: lists under `data`, a bare array, the flag alone, an empty list and
// no data. A list or the flag is enough for "connected"; the last two have neither.
test.each([
  [{ data: { mailchimp_lists: [{ id: "a1", name: "Fans" }] } }, true],
  [[{ id: "a1", name: "Fans" }], true],
  [{ data: { connected: true } }, true],
  [{ data: { mailchimp_lists: [] } }, false],
  [{ data: null }, false],
])("Mailchimp that answers %j is connected: %s", async (body, isConnected) => {
  // With this rollout flag off, the address of the overview shows the previous page, and the
  // white-label setting below makes the Mailchimp section appear on it.
  appConfig.ROLLOUT_FLAGS_OFF = "messagingSuite";
  setWhiteLabelConfig({ "/brand/:id/messaging": { appearance: { showMailchimpSection: true } } });
  await openScreen("/brand/10/messaging/overview", {
    before: ({ answerWith }) => answerWith("/mailchimp_lists", body),
  });
  await screen.findByRole("button", { name: isConnected ? "Connect another account" : "Connect Mailchimp" });
});

test("without the hub, a brand writes to its team from the previous page and keeps the e-mail as a template", async () => {
  appConfig.ROLLOUT_FLAGS_OFF = "messagingSuite";
  setWhiteLabelConfig({ "/brand/:id/messaging": { appearance: { showMailchimpSection: true } } });
  const page = await openScreen("/brand/10/messaging/overview");
  await screen.findByRole("button", { name: "Connect Mailchimp" });
  await press("Send Email");
  // The subject is filled in from the start, so it is the empty body that stops this first
  // attempt.
  await press("Save as Template");
  await screen.findByText("Add a subject and a message before saving this as a template.");
  await screen.findByText("Required");
  await write(page, "Body", "Meet at five");
  await press("Save as Template");
  // The name is typed with spaces around it, and the lookup below finds it as "Meeting", so it
  // must be trimmed before it is stored.
  await fill({ "Template name": " Meeting " }, await screen.findByRole("dialog", { name: "Save as template" }));
  await press("Save template");
  await screen.findByText("Email saved as a template");
  expect(emailTemplates(page.world).all(({ name }) => name === "Meeting")).toMatchObject([
    { brandId: "10", eventId: null },
  ]);
  // Keeping an email as a template must not send it.
  expect(page.sent(SEND)).toEqual([]);

  // The composer is still open after the template was saved, and the same draft now goes out. The
  // radio choice must arrive as two opposite flags.
  await page.user.click(screen.getByRole("radio", { name: "All brand team members" }));
  await agree(page);
  await press("Send");
  await pressIn("Review Email", "Send Email");
  await screen.findByText("Successfully sent!");
  expect(page.sent(SEND)).toMatchObject([
    { data: { attributes: { toAllBrandTeamMembers: true, toBrandSubscribers: false } } },
  ]);
});

test("an uploaded template outlives a failed save, and its copy has its content", async () => {
  const { world, failNext } = await openScreen("/event/103/email-templates/classic?new");
  const dialog = await findDialog();
  await fill({ Name: "Poster", Subject: "Look" }, dialog);
  await press("Upload content", dialog);
  // The page lies in a folder of the archive and names its image relative to itself, so
  // "img/a.png" has to be found as "mail/img/a.png".
  const files = {
    "mail/index.html": strToU8('<h1>Poster</h1><img src="img/a.png">'),
    "mail/img/a.png": strToU8("png"),
  };
  await chooseFile("mail.zip", new Uint8Array(zipSync(files)));
  await within(dialog).findByRole("button", { name: /Remove/ });
  // The save is refused because of the name. Only the name is filled in again below, so the second
  // attempt succeeds only if the dialog kept the subject and the uploaded content.
  failNext("POST /api/event/103/email_template", { status: 422, fields: { name: "Taken" } });
  await press("Create template", dialog);
  await screen.findByText("Taken");
  await fill({ Name: "Poster 2" }, dialog);
  await press("Create template", dialog);
  await screen.findByText("Template created");

  await press(/More actions/);
  (await screen.findByRole("menuitem", { name: "Duplicate" })).click();
  await screen.findByText("Poster 2 (copy)");
  // The last template is the copy. Its image is now part of the HTML: the three bytes "png" are
  // "cG5n" in base64.
  expect(emailTemplates(world).all().at(-1)?.body).toBe('<h1>Poster</h1><img src="data:image/png;base64,cG5n">');
});
