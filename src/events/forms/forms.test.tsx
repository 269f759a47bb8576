/*
 * Tests the forms screens as a user works with them, against a `World` of local records. A test
 * opens an address with `openScreen`, presses and types, and then looks at the text on screen, the
 * stored records or the requests that were sent. Several change a record directly while a dialog
 * or panel is open, which plays a colleague whose change the screen hasn't seen. In those tests
 * the order matters: the change has to come after the screen has loaded and before the user's next
 * step.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { forms, submissions } from "../../../local-api/events/forms/records.ts";
import { emailTemplates } from "../../../local-api/messaging/email-templates.ts";
import { World } from "../../../local-api/world.ts";

test("a starter's link opens the editor, and a problem in a folded question on another step is brought forward", async () => {
  const { user, sent } = await openScreen("/event/101/forms?starter=guest_list");
  const editor = await findDialog();
  await user.click(within(editor).getByText("Questions"));
  await press("Add a question", editor);
  await user.click(await screen.findByRole("menuitem", { name: "Number" }));
  // Leaves the step with the new, still unnamed question, so that its field is out of sight when
  // the form is submitted.
  await user.click(within(editor).getByText("Details"));
  await press("Create form", editor);
  await screen.findByText("Enter the text.");
  // The starter brings four questions, so the added one has index 4. The focus shows that both the
  // step and the folded card were opened, and the next line types straight into the field.
  await waitFor(() => expect(document.activeElement?.getAttribute("name")).toBe("fields.4.label"));
  await user.keyboard("Age");
  await press("Create form", editor);
  await screen.findByText("/form/guest-list-request-winter-lights-opening-night");
  // An empty object matches whatever question stands there, so just the places that matter are
  // spelled out. The order sent counts from 1: index 4 becomes 5.
  const fields = [
    {},
    { name: "email", disabled: true },
    {},
    { fields: [{ name: "guest_name" }] },
    { label: "Age", order: 5 },
  ];
  expect(sent("POST /api/event/101/form")).toMatchObject([
    { data: { attributes: { starterKey: "guest_list", fields: [{ attributes: { fields } }] } } },
  ]);
});

test("a form is suggested an address that no other has, also under a title without Latin letters", async () => {
  const world = new World();
  // Takes the address that the starter would suggest, so the suggestion has to move on to the one
  // ending in "-2".
  forms(world).change("1", { slug: "guest-list-request-winter-lights-opening-night" });
  await openScreen("/event/101/forms?starter=guest_list", { world });
  const editor = await findDialog();
  const address = within(editor).getByLabelText<HTMLInputElement>(/^Web address/);
  expect(address.value).toBe("guest-list-request-winter-lights-opening-night-2");
  // This title gives no letters for an address, so "form" takes its place before the event's name.
  await fill({ Title: "申込" }, editor);
  expect(address.value).toBe("form-winter-lights-opening-night");
});

test("a save over a colleague's asks, and keeps what only they changed", async () => {
  const { user, world } = await openScreen("/event/101/forms");
  await press(/^More actions/, await rowOf("/form/volunteers"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit form" }));
  await fill({ Title: "Helpers" }, await findDialog());
  // The editor is already open and still holds the earlier version when this one is stored.
  forms(world).change("1", { subtitle: "Theirs", version: 2 });
  await press("Update form");
  await press(/mine|my /i);
  await screen.findByText("Form saved");
  // The title is the user's, the subtitle the colleague's, and the address, which neither changed,
  // is as before.
  expect(forms(world).find("1")).toMatchObject({ title: "Helpers", subtitle: "Theirs", slug: "volunteers" });
});

test("a question that is renamed while a colleague removes another is there once, and keeps its place", async () => {
  const { user, world } = await openScreen("/event/101/forms");
  await press(/^More actions/, await rowOf("/form/volunteers"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit form" }));
  await user.click(within(await findDialog()).getByText("Questions"));
  await press(/^T-shirt size/);
  await user.type(await screen.findByDisplayValue("T-shirt size"), " (unisex)");
  const questions = () => forms(world).find("1")!.fields[0]!.attributes.fields;
  // Reads the list before the save and leaves out "phone", which is the colleague's removal.
  const left = questions().filter(({ name }) => name !== "phone");
  // Numbers the remaining questions afresh, so that the stored order has no gap where "phone" was.
  const fields = left.map((question, place) => ({ ...question, order: place + 1 }));
  forms(world).change("1", { fields: [{ attributes: { fields } }], version: 2 });
  await press("Update form");
  await press("Keep my changes");
  await screen.findByText("Form saved");
  // Made from the colleague's list, with just the label replaced. A question that appears twice,
  // comes back or changes its place makes the comparison fail.
  const expected = left.map(({ label }) => label.replace("T-shirt size", "T-shirt size (unisex)"));
  expect(questions().map(({ label }) => label)).toEqual(expected);
});

test("whoever chose an option that is replaced is still listed with it", async () => {
  const { user, world } = await openScreen("/event/101/forms");
  const answered = (role: string) => submissions(world).all(({ answers }) => answers.role === role).length;
  // Counted before the change, so that the end of the test can show that no answer got lost.
  const count = answered("bar");
  await press(/^More actions/, await rowOf("/form/volunteers"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit form" }));
  await user.click(within(await findDialog()).getByText("Questions"));
  await press(/^Where would you like to help/);
  await press("Remove answer 2");
  // Adding an answer puts the focus into its input, and the typing on the next line depends on
  // that.
  await press("Add an answer");
  await user.keyboard("BAR");
  await press("Update form");
  await screen.findByText("Form saved");
  // After the save no answer holds the old value "bar", and as many hold "Bar" as held "bar"
  // before.
  expect([answered("bar"), answered("Bar")]).toEqual([0, count]);
});

test("an answer stays open when a decision takes it out of the filter, and a failed routing says why", async () => {
  const { user, world } = await openScreen("/event/101/forms?answers=1&status=new");
  // The last of the new answers. It is read from the records and accepted further down, which
  // takes it out of the `status=new` filter.
  const row = submissions(world)
    .all(({ status }) => status === "new")
    .at(-1)!;
  await user.click(await screen.findByText(row.answers.full_name!));
  const panel = await screen.findByRole("dialog", { name: row.answers.full_name });
  await press("Accept", panel);
  await screen.findByText("Accepted.");
  // Written after the panel was opened, so the user's tag is added to a list that is out of date
  // on screen.
  row.tags = ["From a colleague"];
  await user.type(within(panel).getByLabelText("Tags"), "Team lead{Enter}");
  // Both tags have to be there: saving the panel's own list as it stood would have dropped the
  // colleague's.
  await waitFor(() => expect(row).toMatchObject({ status: "accepted", tags: ["Team lead", "From a colleague"] }));
  await press("Add to the Opsweave", panel);
  await within(panel).findByText("Not added to the Opsweave: The Opsweave is off for this event.");
  // Searched for only now, when `row` is accepted and no longer counts as new. The last one left
  // is whom "Next person" should lead to.
  const following = submissions(world)
    .all(({ status }) => status === "new")
    .at(-1)!;
  await press("Next person", panel);
  await screen.findByRole("dialog", { name: following.answers.full_name });
});

test("somebody is added to the Opsweave, too, where the answer tells only of that", async () => {
  const { user, world, answerWith } = await openScreen("/event/101/forms?answers=1");
  const name = submissions(world).all().at(-1)!.answers.full_name!;
  // Replaces the reply with one that holds nothing but the routing, so the screen can't count on
  // getting the whole answer back.
  answerWith("/route", { data: { routing: { status: "routed", error: null } } });
  await user.click(await screen.findByText(name));
  const panel = await screen.findByRole("dialog", { name });
  await press("Add to the Opsweave", panel);
  await screen.findByText("Added to the Opsweave.");
});

// In the first case just the email for accepting is set and missing, so the text needs no prefix.
// In the second the one for declining exists, and the text has to say that "Accept" is the one
// concerned. In the third both exist.
test.each([
  [{ approvedEmailTemplateId: "gone" }, /^The email chosen for this form was deleted/],
  [{ approvedEmailTemplateId: "gone", declinedEmailTemplateId: "1011" }, /^Accept: The email chosen/],
  [{ approvedEmailTemplateId: "1010", declinedEmailTemplateId: "1011" }, /^Accepting or declining sends the email/],
])("whoever decides on an answer reads whether its email %j still goes out", async (emails, words) => {
  const world = new World();
  // Takes the template out of its event; the third case expects it to be usable for this one all
  // the same.
  emailTemplates(world).change("1010", { eventId: null });
  forms(world).change("1", emails);
  const { user } = await openScreen("/event/101/forms?answers=1", { world });
  await user.click(await screen.findByText(submissions(world).all().at(-1)!.answers.full_name!));
  await screen.findByText(words);
});

test("what was filled in several times is read in lines, also once its section is removed", async () => {
  const world = new World();
  const { answers } = submissions(world).all().at(-1)!;
  // Repeated answers are stored as JSON text under the section's name. Here no question has that
  // name any more, and the second person left out the email.
  answers.removed = '[{"name":"Ada","email":"ada@example.com"},{"name":"Bo"}]';
  const { user } = await openScreen("/event/101/forms?answers=1", { world });
  await user.click(await screen.findByText(answers.full_name!));
  // Both people have to be in the text of one element for this to match. Testing Library reads
  // line breaks as spaces by default.
  await screen.findByText("1. Ada · ada@example.com 2. Bo");
});

test("whoever invites somebody to buy before the event is published is asked first", async () => {
  const world = new World();
  // Set before the screen is opened, so that the event is loaded as unpublished.
  Object.assign(world.events.find("101")!, { published: false, status: "unpublished" });
  const { user } = await openScreen("/event/101/forms?answers=1&status=new", { world });
  const { full_name: name } = submissions(world)
    .all(({ status }) => status === "new")
    .at(-1)!.answers;
  await press(/^More actions/, await rowOf(name!));
  await user.click(await screen.findByRole("menuitem", { name: "Invite to buy" }));
  // Confirming the question must lead on to the invitation and not just close the dialog.
  await press("OK", await screen.findByRole("dialog", { name: "This event is not published yet" }));
  await screen.findByRole("dialog", { name: "Invite to buy tickets" });
});

test("somebody whom a colleague has accepted meanwhile isn't declined unseen", async () => {
  const { user, world, sent } = await openScreen("/event/101/forms?answers=1&status=new");
  const row = submissions(world)
    .all(({ status }) => status === "new")
    .at(-1)!;
  await user.click(await screen.findByText(row.answers.full_name!));
  const panel = await screen.findByRole("dialog", { name: row.answers.full_name });
  // The panel was opened while the answer was new and still offers "Decline".
  row.status = "accepted";
  await press("Decline", panel);
  await within(panel).findByText("Accepted");
  // The panel shows the colleague's decision, and no change was sent that would have replaced it.
  expect(sent(/^PATCH/)).toEqual([]);
});

test("a form isn't deleted with its first answer unseen", async () => {
  const world = new World();
  const [answer, ...others] = submissions(world).all();
  const { title } = forms(world).find(answer!.formId)!;
  // Empties the form's answers before the screen loads, so that the user sees a form nobody has
  // answered.
  for (const { id } of [answer!, ...others]) submissions(world).remove(id);
  const { user, sent } = await openScreen("/event/101/forms", { world });
  await press(/^More actions/, await rowOf(title));
  await user.click(await screen.findByRole("menuitem", { name: "Delete form" }));
  // The answer comes in while the question about deleting is on screen, which was asked on the
  // grounds of no answers.
  submissions(world).create(answer!);
  await press("Delete form", await findDialog());
  await screen.findByText(/^This has changed since/);
  // The message alone wouldn't prove it: the form must not have been deleted before the message
  // came.
  expect(sent("DELETE")).toEqual([]);
});

test("a file's link that is no web address isn't followed", async () => {
  const { user, world } = await openScreen("/event/101/forms");
  const row = submissions(world).all().at(-1)!;
  row.files = [{ id: "1", question: "cv", file: new File([], "cv.pdf") }];
  await user.click(await screen.findByText("46"));
  await user.click(await screen.findByText(row.answers.email!));
  // Replaces just the next `get`, so it has to stand after the answer has loaded and directly
  // before the press that asks for the file's link. The reply has a `javascript:` address, which
  // must end in the error message. `as never` lets the short object pass for a full response.
  vi.spyOn(apiClient, "get").mockResolvedValueOnce({ data: { data: { url: "javascript:alert(1)" } } } as never);
  await press("Open cv.pdf");
  await screen.findByText("Something went wrong. Try again.");
});

test("whoever changes a saved fee reads that people have agreed to the earlier one", async () => {
  const world = new World();
  const fee = { name: "pitch_fee", label: "I agree to pay", type: "fee_acknowledgement" };
  const fields = [{ ...fee, settings: { amount: "50", currency: "GBP" } }];
  // The fee is part of the stored form before the editor opens, which makes it the saved fee that
  // `useHasOtherFee` compares with.
  forms(world).change("1", { fields: [{ attributes: { fields } }] });
  const { user } = await openScreen("/event/101/forms", { world });
  await press(/^More actions/, await rowOf("/form/volunteers"));
  await user.click(await screen.findByRole("menuitem", { name: "Edit form" }));
  await user.click(within(await findDialog()).getByText("Questions"));
  await press(/^I agree to pay/);
  // The same number written differently: 50.00 equals the saved 50, so no hint may appear.
  await fill({ Fee: "50.00" });
  expect(screen.queryByText(/^Whoever has agreed/)).toBeNull();
  // 150 differs from 50, and the form has answers, so now the hint is due.
  await fill({ Fee: "150" });
  await screen.findByText(/^Whoever has agreed so far agreed to the earlier fee/);
});
