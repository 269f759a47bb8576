/*
 * Runs the account opening screens as a user would, by labels, headings and buttons, against the
 * local API. `openScreen` hands back the API's `world`, whose clock and records a test can change,
 * `sent` for the requests made and `failNext` to spoil an answer. The first test is one long
 * journey in which each step needs the state left by the steps before it, so its order can't be
 * changed. The others start from a screen of their own and cover the bank's questions, an admin's
 * view and the short form.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, it } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { bankAccounts } from "../../../local-api/banking/account.ts";
import { CHECK_TAKES } from "../../../local-api/banking/opening/identity-check.ts";
import { USERS } from "../../../local-api/seed.ts";

const SETUP = "/brand/16/financial-setup";
const group = (name: string) => screen.findByRole("group", { name });
const reach = (name: string) => screen.findByRole("heading", { name });

/**
 * Makes a whole visit to the field, focus and blur included, because a change event alone doesn't
 * tell a field that the typing has ended. The selector keeps out other elements that share the
 * label.
 */
async function enter(label: RegExp, text: string, inside: HTMLElement) {
  const input = await within(inside).findByLabelText(label, { selector: "input" });
  fireEvent.focus(input);
  fireEvent.change(input, { target: { value: text } });
  fireEvent.blur(input);
}

/**
 * Texas matters for the long run: `profile-rules.test.ts` shows that a US company there needs no
 * business documents, so that run passes the documents step without an upload.
 */
async function fillAddress(inside: HTMLElement) {
  await fill({ "Street address": "1 River St", City: "Austin", Postcode: "78701" }, inside);
  await choose(/^State/, "Texas (TX)", inside);
}

async function acceptAgreements() {
  // A click toggles a box, so this must run while they are all still unticked.
  for (const box of await screen.findAllByLabelText(/^I accept/)) fireEvent.click(box);
}

it("takes an owner from an empty profile, past the bank's questions, to an active account", async () => {
  const { world, sent, failNext } = await openScreen(SETUP);
  // Saving the untouched profile first shows that blank required fields stop the step.
  await press("Save and continue");
  await screen.findByText(/Check the highlighted fields/);
  await choose(/^Business structure/, "Company");
  await fill({ "Legal name": "Riverside LLC", "Employer Identification Number (EIN)": "12-3456789" });
  await fillAddress(await group("Business address"));
  await fill({ "Email address": "mara@riverside.example" });
  await enter(/^Mobile number/, "+12133734253", document.body);
  // February has no 30th. The text must stay as typed, so that the message can quote it, and the
  // save must not be sent.
  await enter(/^Start of trading/, "30 February 2020", document.body);
  await press("Save and continue");
  await screen.findByText(/“30 February 2020” isn't a date/);
  expect(sent("POST /api/brand/16/financial-profile")).toEqual([]);
  // Cleared again, the field no longer stops the step, so the start of trading may be left out.
  await enter(/^Start of trading/, "", document.body);
  await press("Save and continue");

  await reach("What your business does");
  await press("Back");
  // Once saved, the number is shown only by its last four digits, 6789, in the placeholder.
  const held = await screen.findByPlaceholderText("•••••6789");
  // An edited mask is not a number: `•••••6780` has to be refused, while the full number typed
  // after it is accepted.
  fireEvent.change(held, { target: { value: "•••••6780" } });
  await press("Save and continue");
  // Looks inside the field's own wrapper, so that a message elsewhere on the page can't satisfy
  // this.
  await within(held.closest<HTMLElement>("[data-field-name]")!).findByText(/isn't valid|Check/);
  fireEvent.change(held, { target: { value: "12-3456780" } });
  await press("Save and continue");

  await reach("What your business does");
  await fill({ "What you sell": "Concert tickets", "Estimated monthly revenue": "25,000" });
  await choose(/^Industry/, "Festivals");
  fireEvent.click(screen.getByLabelText("Receiving money"));
  // Sent again, a save whose answer was lost is no conflict with itself.
  failNext("POST /api/brand/16/financial-profile", { status: 0, isCarriedOut: true });
  await press("Save and continue");
  await screen.findByText(/this may have been saved/);
  await press("Save and continue");

  const first = await group("Person 1");
  await fill({ "First name": "Mara", "Last name": "Quinn", "Email address": "m@r.example", "Job title": "CEO" }, first);
  await fill({ "Share of the business (%)": "60" }, first);
  await enter(/^Date of birth/, "2 April 1985", first);
  await enter(/^Phone number/, "+12133734253", first);
  await fillAddress(first);
  await press("Add a person");
  // Two shares of 60 make 120, more than the whole business. The message is expected within the
  // first person's group, though the second person was edited last.
  await fill({ "Share of the business (%)": "60" }, await group("Person 2"));
  await press("Save and continue");
  await within(first).findByText("The owners' shares add up to more than 100%.");
  await press("Remove Person 2");
  await press("Save and continue");

  await reach("Documents and agreements");
  // The number is all that has to be typed, because a new US person starts with the SSN type
  // already chosen.
  await fill({ "Tax ID number": "123-45-6789" });
  await press("Save and continue");
  await screen.findByText("Agree to this to continue.");
  await press("Back");
  await press("Add a person");
  // A person who was just added must not be greeted with errors, even though this step was saved
  // before.
  expect(screen.queryByText("Enter this detail.")).toBeNull();
  await press("Remove Person 2");
  await press("Save and continue");
  await acceptAgreements();
  await press("Save and continue");

  await screen.findByText(/25,000\.00/);
  // The date typed as “2 April 1985” goes out as `1985-04-02`. `toMatchObject` also compares the
  // length of a list, so this proves that the removed second person isn't sent.
  expect(sent("POST /api/brand/16/financial-profile").at(-1)).toMatchObject({
    revision: 5,
    application: { account_details: { business_person_details: [{ date_of_birth: "1985-04-02" }] } },
  });
  // The second try must build on the first one's save.
  failNext("/submit", { status: 500 });
  await press("Send details");
  await screen.findByRole("alert");
  await press("Send details");
  await reach("We're checking your details");

  // Moves the API's clock past the check instead of waiting for it.
  world.clock.advance(CHECK_TAKES);
  await fill({ "Your answer": "Ticket sales" }, await group("Where will the first money in this account come from?"));
  await chooseFile("statement.docx", "x");
  await screen.findByText(/statement\.docx/);
  await chooseFile("statement.pdf", "%PDF");
  await screen.findByText("statement.pdf added");
  // Both questions have a button of this name, so the press is confined to one group. The next
  // press names no group, as the first question is answered by then.
  await press("Send answer", await group("Send a recent bank statement of the business"));
  await screen.findByText("Answered");
  await press("Send answer");
  await reach("We're checking your details");
  world.clock.advance(CHECK_TAKES);
  await reach("Your account is active");

  await press("Change primary contact");
  await fill({ "Email address": "tobias@riverside.example" }, await findDialog());
  // The request is carried out but its answer is lost. Asking again must end in success and not in
  // a complaint about a change already under way.
  failNext("/primary-contact", { status: 0, isCarriedOut: true });
  await press("Ask for the change");
  await within(await findDialog()).findByRole("alert");
  await press("Ask for the change");
  await screen.findByText("We've asked the banking provider to change the contact.");
}, 120_000);

it("asks the bank's questions, in its own words for them and for the documents that it names", async () => {
  // The held document is the only place in this test where “Shareholder register” can come from,
  // since the document question has no text of its own.
  const attachments = { business_documents: [{ document_id: "1", local_tag: "SHAREHOLDER_REGISTER" }] };
  const application = { id: "fp_16", revision: 1, account_details: { business_details: { attachments } } };
  const questions = [
    { question_id: "q1", kind: "text", text: "Who are your customers?" },
    { question_id: "q2", kind: "document" },
  ];
  // The first pattern ends in `$` so that it doesn't also catch the longer `/requests` path, which
  // has its own answer.
  await openScreen(SETUP, {
    before({ answerWith }) {
      answerWith(/GET .*\/financial-profile$/, { vault_status: "ACTION_REQUIRED", application });
      answerWith("/financial-profile/requests", {
        items: [{ request_id: "r1", title: "About the owners", questions }],
      });
    },
  });
  await within(await group("Who are your customers?")).findByLabelText(/^Your answer/);
  await within(await group("About the owners")).findByLabelText("Shareholder register");
});

it("tells an admin that an owner is needed", async () => {
  await openScreen("/brand/16/banking/overview", { as: USERS.admin });
  await reach("A brand owner needs to open the account");
  // `queryByRole` doesn't wait, so the absence means something only after the heading has
  // appeared.
  expect(screen.queryByRole("button", { name: /Open account|Continue setup/ })).toBeNull();
});

/**
 * Ada is entered once, as the authorised person, and the other three roles are filled by “Same
 * person”.
 */
async function fillShortForm(share: string) {
  const business = { "Business name": "Tidewater Ltd", Email: "mara@tidewater.example" };
  await fill({ ...business, "Share of the business (%)": share });
  await choose(/^Business structure/, "Company");
  await fill({ "First name": "Ada", "Last name": "Quinn" }, await group("Authorised person"));
  for (const role of ["Legal representative", "Controlling person", "Main owner"])
    await press(/^Same person/, await group(role));
  await acceptAgreements();
}

it("opens an account by the short form, and refuses a share that it can't send", async () => {
  const { world, sent } = await openScreen("/brand/17/banking/overview");
  // 25.5 is not a whole number, so the first press has to end in a message and no request.
  await fillShortForm("25.5");
  await press("Open account");
  await screen.findByText(/whole number/);
  await fill({ "Share of the business (%)": "25" });
  await press("Open account");
  await waitFor(() => expect(bankAccounts(world).find("17")).toMatchObject({ status: "CREATED", countryCode: "GB" }));
  // The list has one entry, which proves that the refused press sent nothing. The share typed as
  // text arrives as the number 25.
  expect(sent("POST /api/brand/17/banking/account")).toMatchObject([
    { account_details: { beneficial_owners: [{ first_name: "Ada", ownership_percentage: 25 }] } },
  ]);
});

it("leads on to the financial profile that the brand was given while the short form was open", async () => {
  const { world } = await openScreen("/brand/17/banking/overview");
  await fillShortForm("100");
  // The flag changes behind the open form, which was loaded without it. Pressing the button must
  // then lead to the full profile and leave no account behind, as the last line checks.
  world.brands.change("17", { flagEnableFinancialProfiles: true });
  await press("Open account");
  await press("Continue setup");
  await reach("About your business");
  expect(bankAccounts(world).find("17")).toBeUndefined();
});
