/*
 * The tests drive the contracts page as an organiser would, against a local API whose whole state
 * is one World per test. The screen, a colleague's client from signIn and direct changes to the
 * rows all work on that same World, so a test can change something behind an open dialog and then
 * look at what the screen says and what was stored. Emails are read from the World too, and their
 * links are how the other party answers. Rows fetched from a store are kept and read again later,
 * which shows their current state.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { contractTemplates } from "../../../local-api/artists/contract-templates.ts";
import { contracts } from "../../../local-api/artists/contracts.ts";
import { programmingItems } from "../../../local-api/artists/programme.ts";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ADDRESS = "/event/101/management/contracts";

/** What the other party does with the link in their latest email: they sign with their name, or else decline. */
async function answerByLink(world: World, email: string, signer?: string): Promise<number> {
  // Only the latest email counts, so a reminder or a second sending changes which link is used.
  // The test must have caused an email with a link before it calls this.
  const path = `/api/links${lastMessageTo(world, email)!.link!.path}`;
  const client = signIn(USERS.owner, world);
  // Read before answering, because a signature has to name the hash of the document that was
  // shown. The data may lack a contract when the link no longer works, hence the optional
  // chaining.
  const { data } = await client.get(path);
  const signature = { signer_name: signer, agree: true, consent_text: "I agree" };
  // A signer's name selects the "sign" body with the hash, and no name selects the "decline" body
  // with a reason, matching the path that is posted to below.
  const answer = signer ? { ...signature, document_sha256: data?.contract?.document_sha256 } : { reason: "Too little" };
  // The status is returned rather than checked, so that a test can also expect a link to be
  // refused.
  return (await client.post(`${path}/${signer ? "sign" : "decline"}`, answer)).status;
}

// One contract is taken through its whole life here: made, changed, sent, declined, revised, sent
// again, reminded of, signed by both and amended. Each step relies on the state that the one
// before it left.
test("an accepted offer becomes one contract and one email, over lost answers, until both have signed it", async () => {
  const { world, user, failNext } = await openScreen(ADDRESS);
  // A function and not a list, because it is asked again after later steps have added emails. The
  // subject filter leaves out whatever else was sent in this world.
  const mails = () => messagesOf(world).all(({ subject }) => /contract|Signed by both/.test(subject));
  await press("New contract");
  await screen.findByText("What to start from");
  const dialog = await findDialog();
  await choose(/^Who it's with/, "Tin Harbour", dialog);
  await within(dialog).findByText(/Usually: A deposit of 50%/);
  // Status 0 with isCarriedOut stands for an answer that is lost after the server has done the
  // work. The contract exists by now, though the dialog can only say that it may have been saved.
  failNext("POST /api/event/101/contracts", { status: 0, isCarriedOut: true });
  await press("Make the contract", dialog);
  await within(dialog).findByText(/may have been saved/);
  // The same wish is sent a second time, and must lead to the contract that the first try made.
  // The count of one below would be two if the retry made another.
  await press("Make the contract", dialog);

  const drawer = await screen.findByRole("dialog", { name: "Tin Harbour" });
  const made = contracts(world).all(({ counterparty_name }) => counterparty_name === "Tin Harbour");
  expect(made).toHaveLength(1);
  // This is the stored row itself, which is looked at again at the end to see what became of its
  // status.
  const row = made[0]!;
  await press("Change contract", drawer);
  // The clauses repeat the same field labels, so the search is narrowed to the last one.
  await fill(
    { "Clause title": "Parking" },
    await screen.findByRole("dialog", { name: "Change contract" }).then(lastClause),
  );
  await press("Save");
  await within(drawer).findByText(/Parking/);

  await press("Send contract", drawer);
  // This time the answer to the sending is lost. The drawer still has to arrive at "Sent", with
  // one email and not two.
  failNext("/send", { status: 0, isCarriedOut: true });
  await press("Send contract", await screen.findByRole("dialog", { name: "Send this contract?" }));
  await within(drawer).findByText(/^Sent /);
  expect(mails()).toHaveLength(1);

  const agent = row.counterparty_email!;
  // Without a signer's name, this declines with the reason "Too little", which the drawer then
  // quotes.
  await answerByLink(world, agent);
  await within(drawer).findByText("Tin Harbour declined this contract.");
  await within(drawer).findByText('They said: "Too little"');
  // Nobody who sends several sends them the same again unasked.
  const { performers } = (await signIn(USERS.owner, world).get("event/101/contracts/sources")).data;
  // A declined contract still counts as one that the performer has.
  expect(performers.find(({ name }: { name: string }) => name === "Tin Harbour")).toMatchObject({ has_contract: true });
  // A declined contract is revised without a question first, so the drawer offers "Change
  // contract" straight away.
  await press("Change and send again", drawer);
  // The latest email is still the one from before the revision, and its link answers 410 now that
  // the contract is a draft again.
  expect(await answerByLink(world, agent, "Owen Tasker")).toBe(410);
  await press("Change contract", drawer);
  const terms = await screen.findByRole("dialog", { name: "Change contract" });
  // The amounts are changed in the wording of the clauses, not in fields of their own. What the
  // drawer and the booking show later has to follow from this text.
  const fee = within(terms).getByDisplayValue("The organiser pays £1,200.00.");
  await user.clear(fee);
  await user.type(fee, "The organiser pays £1,300.");
  const deposit = within(terms).getByDisplayValue<HTMLTextAreaElement>(/^A deposit of £600.00/);
  await user.clear(deposit);
  // With a fee of £1,300 and a deposit of £700, the rest is £600, which the booking is expected to
  // hold as 60,000 cents.
  await user.type(deposit, "A deposit of £700 is due by 3 January 2027, and the rest by 7 January 2027.");
  await press("Save", terms);
  await within(drawer).findByText("Fee: £1,300.00");
  await press("Send contract", drawer);
  await press("Send contract", await screen.findByRole("dialog", { name: "Send this contract?" }));
  // A reminder can be sent at once by hand, although nextStepOf proposes one only when more than
  // three days have passed.
  await press("Send a reminder", drawer);
  await within(drawer).findByText(/^Reminder sent \d/);

  // The reminder is the agent's latest email by now, so it is its link that they sign with.
  await answerByLink(world, agent, "Owen Tasker");
  await press("Sign contract", drawer);
  const signing = await screen.findByRole("dialog", { name: "Sign this contract" });
  const sign = within(signing).getByRole<HTMLButtonElement>("button", { name: "Sign contract" });
  await user.click(within(signing).getByRole("checkbox"));
  // The box is already ticked, so it is the name alone that keeps the button disabled: one letter
  // between spaces isn't enough.
  await fill({ "Your full name": " M " }, signing);
  expect(sign.disabled).toBe(true);
  await fill({ "Your full name": "Mara Lindqvist" }, signing);
  await user.click(sign);
  await within(drawer).findByText(/Mara Lindqvist signed for/);
  within(drawer).getByRole("button", { name: "Download signed copy" });
  // Once both have signed, the booking holds the agreed terms in cents: 130,000 less the deposit
  // of 70,000 leaves a balance of 60,000.
  expect(artists(world).find(row.talent_booking_id!)).toMatchObject({
    fee_amount_cents: 130_000,
    deposit_amount_cents: 70_000,
    deposit_due_date: "2027-01-03",
    balance_amount_cents: 60_000,
  });
  // The fee of the offer that it came from isn't proposed again.
  const { acts } = (await signIn(USERS.owner, world).get("event/101/paperwork")).data;
  expect(acts.flatMap(({ offer_differences }: { offer_differences: object[] }) => offer_differences)).toEqual([]);
  // The last two emails are the ones that follow the second signature, to the agent first and then
  // to the organiser.
  expect(
    mails()
      .slice(-2)
      .map(({ to }) => to),
  ).toEqual([agent, USERS.owner.email]);

  // An amendment is a contract of its own. The one that both signed must keep its status while the
  // new draft is open.
  await press("Amend contract", drawer);
  await screen.findByText(/^Amendment: /);
  expect(row.status).toBe("fully_signed");
});

test("what both have signed can still be looked up once it is cancelled, by the act's name, and not what one has", async () => {
  const names: string[] = [];
  // A download is a click on a link element, so replacing the click records the file name and
  // saves nothing. It has to be a plain function, because an arrow function would not receive the
  // link as "this".
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    names.push(this.download);
  });
  const world = new World();
  const signed = contracts(world).find("1")!;
  await openScreen(`${ADDRESS}?contract=1`, { world });
  const drawer = await screen.findByRole("dialog", { name: signed.counterparty_name });
  await press("Cancel contract", drawer);
  const question = await screen.findByRole("dialog", { name: "Cancel this contract?" });
  await fill({ "Why are you cancelling it?": "They fell ill" }, question);
  await press("Cancel contract", question);
  await within(drawer).findByText(/They fell ill/);
  await press("Download signed copy", drawer);
  // The copy is fetched before the link is clicked, so the name turns up only after a while. The
  // pattern leaves the day open and expects the "&" of the act's name to be gone.
  await waitFor(() =>
    expect(names).toEqual([
      expect.stringMatching(/^Orchid .*Iron - Standard performer agreement - 2027-\d\d-\d\d\.html$/),
    ]),
  );

  const client = signIn(USERS.owner, world);
  // Contract 4 is put into a cancelled state with a single signature, borrowed from contract 1.
  // One party's signature makes no agreement, so there is no signed copy to fetch.
  Object.assign(contracts(world).find("4")!, { status: "voided", signatures: signed.signatures.slice(0, 1) });
  expect((await client.get("event/101/contracts/4/signed-copy")).status).toBe(404);
});

test("a draft has the fee and the name of the booking, and goes to whoever speaks for the act by now", async () => {
  const world = new World();
  const client = signIn(USERS.owner, world);
  // Revising turns contract 4 into a draft before the booking is changed, which is what lets the
  // draft take up the new name, fee and agent.
  const { status } = await client.post("event/101/contracts/4/revise", {
    expected_version: contracts(world).find("4")!.version,
  });
  expect(status).toBe(200);
  const agent = { primary_contact_name: "Nina New", primary_contact_email: "nina@agents.example" };
  // 70,000 cents is the £700.00 that the draft's clause must show below, without anybody having
  // edited the clause.
  await client.patch("event/101/talent-bookings/4", {
    ...agent,
    display_name: "Mira Sol",
    fee_amount_cents: 70_000,
  });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  const drawer = await screen.findByRole("dialog", { name: "Mira Sol" });
  await within(drawer).findByText("Nina New signs on behalf of Mira Sol.");
  within(drawer).getByText("The organiser pays £700.00.");
  await press("Send contract", drawer);
  await press("Send contract", await screen.findByRole("dialog", { name: "Send this contract?" }));
  // The email goes to the address that the booking has now. Optional chaining lets the check
  // repeat until that email exists.
  await waitFor(() => expect(lastMessageTo(world, "nina@agents.example")?.link).toBeTruthy());

  // Whoever only looks leaves the agent's link working.
  await press("Change and send again", drawer);
  // Unlike a declined contract, a sent one asks first, since the signer holds a link that revising
  // would end.
  const question = await screen.findByRole("dialog", { name: "Change this contract?" });
  within(question).getByText("Nina New can't sign it until you send it again.");
  await press("Back", question);
  // Opening the question and going back must not have revised anything yet.
  expect(contracts(world).find("4")).toMatchObject({ status: "sent" });
  await press("Change and send again", drawer);
  await press("Change contract", await screen.findByRole("dialog", { name: "Change this contract?" }));
  await within(drawer).findByRole("button", { name: "Change contract" });
  // Revising leads back to the draft in the drawer, and doesn't go on to sending by itself.
  expect(screen.queryByRole("dialog", { name: "Send this contract?" })).toBeNull();
});

test("whoever makes a contract from an offer reads that the booking has another fee by now", async () => {
  const { world } = await openScreen(ADDRESS);
  await press("New contract");
  await screen.findByText("What to start from");
  const dialog = await findDialog();
  await choose(/^Who it's with/, "Tin Harbour", dialog);
  await within(dialog).findByText("Fee: £1,200.00");
  // Offer and booking both say £1,200.00 at first, so there is no difference to show. This makes
  // sure that the sentence below comes from the change.
  expect(within(dialog).queryByText(/The booking says/)).toBeNull();
  // A colleague raises the booking's fee to 145,000 cents while the dialog is open. The dialog has
  // to show £1,450.00 beside the offer's £1,200.00 without being opened again.
  await signIn(USERS.admin, world).patch("event/101/talent-bookings/5", { fee_amount_cents: 145_000 });
  await within(dialog).findByText("The booking says £1,450.00. The offer says £1,200.00.");
});

test("a contract that is written anew after it was sent says what has changed since", async () => {
  // Called without a world, signIn brings its own, which is reached through client.world. This
  // test needs no screen.
  const client = signIn();
  const agent = { primary_contact_name: "Nina New", primary_contact_email: "nina@agents.example" };
  await client.patch("event/101/talent-bookings/4", { ...agent, fee_amount_cents: 70_000 });
  await client.patch("event/101/talent-bookings/1", agent);
  // The event moves after both contracts were written, so the old day in a new draft would show
  // that its clauses had merely been copied.
  const later = { startDate: "2027-06-12T19:00:00", endDate: "2027-06-12T23:00:00" };
  await client.patch("events/101", later);
  const { version } = contracts(client.world).find("4")!;
  const revised = await client.post("event/101/contracts/4/revise", { expected_version: version });
  const amendment = await client.post("event/101/contracts/1/amend");
  // Revising a sent contract and amending a signed one must both give an unsigned draft with the
  // current agent and day.
  for (const { data } of [revised, amendment]) {
    expect(data).toMatchObject({ status: "draft", counterparty_email: "nina@agents.example", signatures: [] });
    expect(JSON.stringify(data.clauses)).toContain("12 June 2027");
  }
  // Checked for the revised contract alone, because only booking 4 was given the fee of 70,000
  // cents.
  expect(JSON.stringify(revised.data.clauses)).toContain("£700.00");
});

test("a draft names the day that the act's set is on by now, and a signed contract the one that was signed", async () => {
  const client = signIn();
  const { world } = client;
  const signed = contracts(world).find("1")!;
  // The set is found by its first participant, who has to be booking 1, the act of contract 1.
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  // The end is cleared along with the move, so that no end from the old day stays behind on the
  // new start.
  const move = (day: string) =>
    client.patch(`event/101/programming-items/${set!.id}`, { start_at: `${day} 21:00:00`, end_at: null });
  await move("2027-06-13");
  const { data } = await client.post("event/101/contracts/1/amend");
  expect(JSON.stringify(data.clauses)).toContain("13 June 2027");
  // The second move comes after the draft was made. The draft is looked up again and must say 14
  // June, so its day isn't fixed at the moment of amending.
  await move("2027-06-14");
  expect(JSON.stringify(contracts(world).find(data.id)!.clauses)).toContain("14 June 2027");
  // The signed contract was never on a day in June, so the month alone shows that neither move
  // reached it.
  expect(JSON.stringify(signed.clauses)).not.toContain("June");
});

/**
 * Clause fields have names that end in ".title", and the last one's parent is the area to fill in.
 * Tests run after the whole module is loaded, so the first test can use this although it stands
 * further down.
 */
const lastClause = (dialog: HTMLElement) =>
  [...dialog.querySelectorAll<HTMLElement>("[data-field-name$='.title']")].at(-1)!.parentElement!;

test("a contract without an address asks for one, and an email that didn't go out leaves it a draft", async () => {
  const world = new World();
  const row = contracts(world).find("4")!;
  // Contact, name and address are all taken away, so that there is nobody left to send the draft
  // to.
  Object.assign(row, { status: "draft", counterparty_email: null, signatory_contact_id: null, signatory_name: null });
  const { user } = await openScreen(`${ADDRESS}?contract=4`, { world });
  const drawer = await screen.findByRole("dialog", { name: "Mira Solberg" });
  // Without an address, "Send contract" opens the terms first, and there an empty address is
  // refused as required.
  await press("Send contract", drawer);
  const edit = await screen.findByRole("dialog", { name: "Change contract" });
  await press("Save", edit);
  await within(edit).findByText("Required");
  await fill({ "Email address": "mira@busy.example" }, edit);
  await press("Save", edit);
  // Saving the address leads on to the question about sending, without "Send contract" being
  // pressed again.
  const send = await screen.findByRole("dialog", { name: "Send this contract?" });
  await press("Send contract", send);
  // The first try to reach this address fails and the second succeeds. In between, the dialog
  // stays open and the row must still be a draft, or the organiser would believe that it had gone
  // out.
  await within(send).findByText("The email didn't go out. Try again in a minute.");
  expect(row.status).toBe("draft");
  await press("Send contract", send);
  await within(drawer).findByText(/^Sent /);
  await press("Cancel contract", drawer);
  const question = await screen.findByRole("dialog", { name: "Cancel this contract?" });
  // A reason of two spaces counts as none, so pressing the button leaves the contract sent.
  await user.type(within(question).getByLabelText(/Why are you/), "  ");
  await press("Cancel contract", question);
  expect(row.status).toBe("sent");
  await fill({ "Why are you cancelling it?": "The night is off" }, question);
  await press("Cancel contract", question);
  await within(drawer).findByText("Cancelled because: The night is off");
});

// The whole course runs twice, once for each value of sendsNamedOnly, and must end the same way
// both times.
test.each([false, true])(
  "a contract goes to whoever is to sign it, and not to the agent once it is somebody else (named fields only: %s)",
  async (sendsNamedOnly) => {
    const world = new World();
    const row = contracts(world).find("4")!;
    const agent = row.counterparty_email;
    row.status = "draft";
    await openScreen(`${ADDRESS}?contract=4`, { world, sendsNamedOnly });
    const drawer = await screen.findByRole("dialog", { name: "Mira Solberg" });
    // Each save closes the dialog, so it is opened anew for every change and the new element is
    // returned.
    const change = async () => {
      await press("Change contract", drawer);
      return screen.findByRole("dialog", { name: "Change contract" });
    };
    const email = (dialog: HTMLElement) => within(dialog).findByLabelText<HTMLInputElement>("Email address");
    let dialog = await change();
    await choose("Who signs", "Nobody from this list", dialog);
    // The address belonged to the agent, so choosing somebody outside the list empties it instead
    // of sending the contract to the agent after all.
    expect((await email(dialog)).value).toBe("");
    await press("Save", dialog);
    await waitFor(() => expect(row.counterparty_email).toBeNull());
    const booking = `event/101/talent-bookings/${row.talent_booking_id}`;
    // Changing the agent on the booking updates the contract's list of contacts, but must not fill
    // in the address that was deliberately left empty.
    await signIn(USERS.admin, world).patch(booking, { primary_contact_name: "Nils Berg" });
    expect([row.contacts[0]!.name, row.counterparty_email]).toEqual(["Nils Berg", null]);
    // The colleague's change was made outside the screen, so the cached records are marked stale
    // before the dialog is opened again.
    await queryClient.invalidateQueries();
    dialog = await change();
    await fill({ "Email address": "mira@solberg.example" }, dialog);
    await press("Save", dialog);
    await waitFor(() => expect(row.counterparty_email).toBe("mira@solberg.example"));
    dialog = await change();
    // Going to the agent and back brings up the address that was saved for the outside signer, not
    // the agent's and not an empty one.
    await choose("Who signs", new RegExp(agent!), dialog);
    await choose("Who signs", "Nobody from this list", dialog);
    expect((await email(dialog)).value).toBe("mira@solberg.example");
  },
);

test("nobody sends what a colleague has changed behind the dialog, or loses their own changes to a colleague who sends it", async () => {
  const world = new World();
  Object.assign(contracts(world).find("4")!, { status: "draft" });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  const drawer = await screen.findByRole("dialog", { name: "Mira Solberg" });
  await press("Send contract", drawer);
  const clauses = [{ key: "fee", title: "Fee", body: "Nothing at all." }];
  // The colleague's change raises the version while the question about sending is open. The drawer
  // behind it shows the new clause, but the question still belongs to the older text.
  await signIn(USERS.producer, world).patch("event/101/contracts/4", { clauses });
  await within(drawer).findByText("Nothing at all.");
  const question = await screen.findByRole("dialog", { name: "Send this contract?" });
  await fill({ Message: "As agreed on the phone." }, question);
  await press("Send contract", question);
  await screen.findByText(/Someone else changed this a moment ago/);
  // The dialog has to close after the conflict, so that the new terms can be read before anything
  // is sent.
  await waitFor(() => expect(screen.queryByRole("dialog", { name: "Send this contract?" })).toBeNull());
  expect(contracts(world).find("4")?.status).toBe("draft");
  await press("Send contract", drawer);
  // The message typed before the conflict is still there when the question is opened again.
  await screen.findByDisplayValue("As agreed on the phone.");
  await press("Back");

  await press("Change contract", drawer);
  const terms = await screen.findByRole("dialog", { name: "Change contract" });
  await fill({ "Clause text": "Hot food for six." }, terms);
  // The version is read just before the colleague sends, because the earlier change has raised it
  // and an older number would be refused.
  const { version } = contracts(world).find("4")!;
  await signIn(USERS.producer, world).post("event/101/contracts/4/send", { expected_version: version });
  await within(terms).findByText(/no longer a draft/);
  // The contract can't be changed any more, but what was typed stays in the dialog for the
  // organiser to keep.
  within(terms).getByDisplayValue("Hot food for six.");
});

test("a brand's first contract leads to its first template", async () => {
  const { world } = await openScreen(ADDRESS);
  await screen.findByText("Orchid & Iron");
  // The templates are kept aside before they are removed, so that the same ones can be put back
  // further down.
  const all = contractTemplates(world).all();
  for (const { id } of all) contractTemplates(world).remove(id);
  // No window is really opened. The spy only records the address, which has to be the brand's page
  // for contract templates.
  const opened = vi.spyOn(window, "open").mockReturnValue(null);
  await press("New contract");
  await screen.findByText("What to start from");
  const dialog = await findDialog();
  await choose(/^Who it's with/, "Tin Harbour", dialog);
  await choose(/^Template/, "Add a starter template", dialog);
  expect(opened.mock.calls[0]?.[0]).toBe("/brand/10/event-operations/contracts");
  // The template appears while the dialog is still open, and can be chosen there without starting
  // over.
  for (const template of all) contractTemplates(world).add(template);
  await choose(/^Template/, "Standard performer agreement", dialog);
});

test("whoever is about to send or sign a contract reads that the event is cancelled or postponed", async () => {
  const world = new World();
  world.events.change("101", { flagCancelled: true });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  await screen.findByText("Your event is cancelled");
  await press("Close");
  // Sending several at once has its own dialog, which must carry the same notice as the single
  // contract.
  await press("Send several");
  await press("Check the contracts");
  await within(await findDialog()).findByText("Your event is cancelled");
  const postponedStart = "2027-03-12 19:00:00";
  // The new date is hidden by its flag, yet the organiser must still be told it.
  world.events.change("101", {
    flagCancelled: false,
    flagPostponed: true,
    flagPostponedDateHidden: true,
    postponedStart,
  });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  await screen.findByText(/^This event is postponed to .*12 Mar 2027/);
});

test("whoever is about to sign a contract reads that the event has moved since it was sent", async () => {
  const world = new World();
  const { version } = contracts(world).find("4")!;
  // The contract goes out while the event is on its old day, and the event is moved only
  // afterwards. In the other order there would be nothing to compare.
  await signIn(USERS.owner, world).post("event/101/contracts/4/send", { expected_version: version });
  world.events.change("101", { startDate: "2027-02-06 19:00:00" });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  await screen.findByText(/but the event now starts on 6 Feb 2027/);
  // Signed by both, the contract can't simply be revised, so the notice now points to "Amend
  // contract". It names the postponed start, 12 March, rather than 6 February.
  contracts(world).change("4", { status: "fully_signed" });
  const postponedStart = "2027-03-12 19:00:00";
  world.events.change("101", { flagPostponed: true, flagPostponedDateHidden: true, postponedStart });
  await openScreen(`${ADDRESS}?contract=4`, { world });
  await screen.findByText(/but the event now starts on 12 Mar 2027. Use “Amend contract”/);
  await press("Amend contract");
  await screen.findByText(/^Amendment: /);
  await openScreen(`${ADDRESS}?contract=4`, { world });
  await screen.findByRole("button", { name: "Amend contract" });
  // A missing text proves nothing while records are still loading, so the check waits until no
  // query is being fetched.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(screen.queryByText(/but the event now starts/)).toBeNull();
});

test("nobody countersigns a contract without having read that a colleague has just postponed the event", async () => {
  const world = new World();
  contracts(world).change("4", { status: "counterparty_signed" });
  const { user } = await openScreen(`${ADDRESS}?contract=4`, { world });
  const sign = async () => {
    await press("Sign contract");
    const dialog = await screen.findByRole("dialog", { name: "Sign this contract" });
    await user.click(within(dialog).getByRole("checkbox"));
    await fill({ "Your full name": "Mara Lindqvist" }, dialog);
    await press("Sign contract", dialog);
  };
  // The page has to have loaded the event as it was, or there would be no older state for the
  // signing to be compared with.
  await screen.findByRole("button", { name: "Sign contract" });
  const postponedStart = "2027-03-12 19:00:00";
  world.events.change("101", { flagPostponed: true, flagPostponedDateHidden: true, postponedStart });
  // The first try is stopped by the comparison in countersign, which brings up the notice and
  // leaves the status alone. The second starts from the event as it is now, and goes through.
  await sign();
  await screen.findByText(/^This event is postponed to .*12 Mar 2027/);
  expect(contracts(world).find("4")?.status).toBe("counterparty_signed");
  await sign();
  await waitFor(() => expect(contracts(world).find("4")?.status).toBe("fully_signed"));
});

test("who may not read contracts is told whom to ask, and who may only read changes nothing", async () => {
  await openScreen(ADDRESS, { as: USERS.crew });
  await screen.findByText("You can't see this event's contracts");
  // The filter keeps drafts, contracts to countersign and declined ones, and its empty list shows
  // that finance may read the page. The button for a new contract must still be missing.
  await openScreen(`${ADDRESS}?state=to_do`, { as: USERS.finance });
  await screen.findByText("No contracts match this filter.");
  await waitFor(() => expect(screen.queryByRole("button", { name: "New contract" })).toBeNull());
});
