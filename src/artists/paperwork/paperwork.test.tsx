/*
 * Runs the paperwork screen against the local API and follows whole tasks as a user would, from an
 * agent's mail to a payment due. The checks look at the text on screen and also at the records in
 * the World behind it. Screen, signed-in colleagues and agents' replies share that World, so a
 * record changed directly or a clock moved on shows up in the screen. Within a test each step
 * builds on the one before, so their order matters.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { agentPapers } from "../../../local-api/artists/agent-papers.ts";
import { artists } from "../../../local-api/artists/artists.ts";
import { payablesAt } from "../../../local-api/artists/payables.ts";
import { venueHolds } from "../../../local-api/venue-operations/holds.ts";
import { offerTo } from "../../../local-api/venue-operations/offers.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Tests add "&paper=" and an id to this address to start with that paper's drawer open.
 */
const ADDRESS = "/event/101/management/contracts?view=paperwork";
const AGENT = "priya.anand@northlight-agency.example";

const textFile = (name: string, text: string) => new File([text], name, { type: "text/plain" });

/**
 * Answers the last message that went to the agent, so one must have been sent before. Appending
 * under the same name adds each file beside the others instead of replacing them. The screen
 * learns of the reply once the mailbox is checked.
 */
async function answerAsAgent(world: World, text: string, files: File[] = []): Promise<void> {
  const body = new FormData();
  body.append("text", text);
  for (const file of files) body.append("files", file);
  const { id } = lastMessageTo(world, AGENT)!;
  await signIn(USERS.owner, world).app.request(`/_outside/agents/${id}/reply`, { method: "POST", body });
}

/**
 * Goes from the act's heading up to its section, so that a search inside it can't hit the same
 * button on another act's card.
 */
const card = async (name: string) => (await screen.findByRole("heading", { name })).closest("section")!;
const drawer = (name: string) => screen.findByRole("dialog", { name });

test("an agent's answer, contract and invoice are found in the mailbox and followed to the end", async () => {
  const { world, user } = await openScreen(ADDRESS);
  // Object.assign returns the offer itself, so this puts the offer in space 1 and reads its show
  // date in one go.
  const { show_date } = Object.assign(offerTo(world, 6)!, { space_id: 1 });
  // The hold gets the same space and the same single day as the offer, and is confirmed below.
  // That clash is what the notice about Harbour Choir reports later.
  const stay = { space_id: 1, starts_on: show_date!, ends_on: show_date!, event_id: null };
  Object.assign(venueHolds(world).all(({ hold_for }) => hold_for === "Harbour Choir")[0]!, stay, {
    status: "confirmed",
  });
  // Deposit and balance come to £550 against a fee of £500. The drawer is expected to report
  // differing terms once the contract is confirmed.
  const terms = "Fee: £500\nDeposit: £250, due 2027-01-02\nBalance: £300";
  const contract = textFile("Marigold contract.txt", terms);
  await within(await card("DJ Marigold")).findByText("Waiting for the agent's answer");
  // No reply has come in yet, so no answer is chosen in advance and recording stops at "Required".
  // Going back leaves the offer as it was.
  await press("Record the agent's answer", await card("DJ Marigold"));
  await press("Record answer", await findDialog());
  await within(await findDialog()).findByText("Required");
  await press("Back", await findDialog());
  // The invoice asks for £260 where the contract says £250, and is due a day later. Both figures
  // return in the last check of this test.
  await answerAsAgent(world, "Yes, we accept.", [
    contract,
    textFile("Marigold deposit invoice.txt", "Deposit: £260, due 2027-01-03"),
  ]);
  await press("Check email now");
  await screen.findByText("Email checked. New files: 2. Agents' answers: 1.");

  await press("Record the agent's answer", await card("DJ Marigold"));
  const answer = await findDialog();
  await within(answer).findByText("Yes, we accept.");
  // Nobody has chosen an option yet: the notice shows because the agent's words preset "accepted".
  await within(answer).findByText("This space is already confirmed for Harbour Choir on these dates.");
  await press("Record answer", answer);
  await waitFor(() => expect(offerTo(world, 6)?.status).toBe("accepted"));
  // A file is read only as the local clock moves on; the rider test below takes the same step
  // before its file can be confirmed.
  world.clock.advance(5000);

  // The button's name begins with the filename but goes on after it, hence the pattern.
  await user.click(await within(await card("DJ Marigold")).findByRole("button", { name: /^Marigold contract.txt/ }));
  const paper = await drawer("Marigold contract.txt");
  await press("Confirm: Contract", paper);
  await within(paper).findByText(/terms? differs? from your offer or/);
  // Choosing a file only raises the question; the upload goes ahead when that is confirmed.
  const upload = async (file: File) => {
    await user.upload(paper.querySelector<HTMLInputElement>("input[type=file]")!, file);
    await press("Upload the signed copy", await screen.findByRole("dialog", { name: "Countersign this contract?" }));
  };
  // The very file that the agent sent isn't accepted as the signed copy, so the contract stays
  // open until a different one is uploaded.
  await upload(contract);
  await within(paper).findByText("That is the file they sent. Upload the copy with your signature on it.");
  await upload(textFile("signed.txt", "Signed"));
  await within(paper).findByText("You countersigned this contract.");
  await press("Close", paper);

  await press("Check the new files", await card("DJ Marigold"));
  const invoice = await drawer("Marigold deposit invoice.txt");
  await press("Confirm: Invoice", invoice);
  // The form appears after the kind is confirmed. Its text is awaited first, and the promise then
  // hands back the drawer as the area to fill in.
  await fill(
    { "Invoice number": "M-7" },
    await within(invoice)
      .findByText("What the invoice is for")
      .then(() => invoice),
  );
  // An amount keeps its figure while its currency is corrected.
  await fill({ Currency: "JPY" }, invoice);
  // Yen have no minor unit, so an amount carried over as 26,000 minor units would read 26000 here
  // instead of 260.
  await within(invoice).findByDisplayValue("260");
  await fill({ Currency: "GBP" }, invoice);
  await press("Add to payments due", invoice);
  await screen.findByText("Invoice added to payments due");
  // The payment takes the invoice's £260 and its due date, while the agreed £250 is kept beside
  // them.
  expect(payablesAt(world, "101").find(({ key }) => key === "deposit-6")).toMatchObject({
    total_cents: 26_000,
    due_date: "2027-01-03",
    invoice: { number: "M-7", agreed_cents: 25_000 },
  });
});

test("a contract that no offer was made for isn't said to match one", async () => {
  const { user } = await openScreen(ADDRESS);
  // The cards can add files too, so the search is limited to the header that holds the intro text.
  await press("Add a file", (await screen.findByText(/^The files agents send/)).closest("header")!);
  const dialog = await findDialog();
  await choose(/^Act/, "DJ Marigold", dialog);
  await choose("What it is", "Contract", dialog);
  const upload = (area: Element, file: File) =>
    user.upload(area.querySelector<HTMLInputElement>("input[type=file]")!, file);
  // No button is pressed after this: choosing the file is enough to send it and open its drawer.
  await upload(dialog, textFile("Marigold.txt", "Fee: £900"));
  const paper = await drawer("Marigold.txt");
  // The kind was chosen in the dialog, so the drawer goes straight to the signed copy without
  // asking to confirm it.
  await within(paper).findByText("Upload the signed copy");
  await upload(paper, textFile("signed.txt", "Signed"));
  const question = await screen.findByRole("dialog", { name: "Countersign this contract?" });
  within(question).getByText("There is no accepted offer to compare this contract with.");
});

test("a deposit that the booking doesn't have is a part of its fee", async () => {
  const world = new World();
  // Leaves the booking with a fee alone, so the invoice has no agreed deposit to be matched with.
  artists(world).change("3", { deposit_amount_cents: 0, balance_amount_cents: 0 });
  const name = "The Saltmarsh Choir deposit invoice.pdf";
  const [invoice] = agentPapers(world).all(({ filename }) => filename === name);
  // The sender's name and address differ, so the origin line has to show both.
  agentPapers(world).change(invoice!.id, { sender_name: "Priya Anand", sender_email: "priya@spy.example" });
  await openScreen(`${ADDRESS}&paper=${invoice!.id}`, { world });
  const paper = await drawer(name);
  await within(paper).findByText(/^Emailed by Priya Anand \(priya@spy\.example\) on /);
  await press("Add to payments due", paper);
  await screen.findByText("Invoice added to payments due");
  const owed = payablesAt(world, "101").filter(({ key }) => /^(deposit|balance|fee)-3$/.test(key));
  // The deposit of 45,000 cents comes off the fee, whose row keeps the other 45,000. No balance
  // row may appear.
  expect(owed.map(({ what, total_cents }) => [what, total_cents])).toEqual([
    ["deposit", 45_000],
    ["fee", 45_000],
  ]);
});

test("an invoice that stands with the wrong act is moved to the right one", async () => {
  const name = "The Saltmarsh Choir deposit invoice.pdf";
  const { user, world } = await openScreen(ADDRESS);
  const row = async (act: string) => within(await card(act)).findByRole("button", { name: new RegExp(`^${name}`) });
  await user.click(await row("The Saltmarsh Choir"));
  const paper = await drawer(name);
  await press("Change what it is", paper);
  await choose(/^Act/, "Juniper Vale", paper);
  // Another act has been chosen but not confirmed, so the invoice can't be added to the payments
  // in between.
  expect(within(paper).queryByRole("button", { name: "Add to payments due" })).toBeNull();
  await press("Confirm: Invoice", paper);
  await within(paper).findByRole("button", { name: "Add to payments due" });
  await within(paper).findByRole("button", { name: "Change what it is" });
  await press("Close", paper);
  await row("Juniper Vale");
  // The card moved on screen; this checks that the stored file now belongs to booking 2 as well.
  expect(agentPapers(world).all(({ filename }) => filename === name)[0]).toMatchObject({ talent_booking_id: 2 });
});

test("a file that is here already opens, and one that is too large is refused before it is sent", async () => {
  const { user, sent, world } = await openScreen(ADDRESS);
  const rider = textFile("Harbour rider.txt", "Technical\n- 2 × monitors");
  // Stops once the file is chosen and returns the dialog, which stays open only if the file is
  // refused.
  const add = async (file: File) => {
    await press("Add a file", (await screen.findByText(/^The files agents send/)).closest("header")!);
    const dialog = await findDialog();
    await choose(/^Act/, "Juniper Vale", dialog);
    await user.upload(dialog.querySelector<HTMLInputElement>("input[type=file]")!, file);
    return dialog;
  };
  await add(rider);
  const paper = await drawer("Harbour rider.txt");
  // The drawer opens while the file is still being read; the button to confirm its kind comes
  // after the clock has moved on.
  await within(paper).findByText("Orin is reading this file…");
  world.clock.advance(5000);
  await within(paper).findByRole("button", { name: "Confirm: Technical rider" });
  await press("Close", paper);
  // Adding the same file again leads to the paper that exists, with a message that says so.
  await add(rider);
  await screen.findByText("This file is already on the event.");
  await press("Close", await drawer("Harbour rider.txt"));
  // Overrides the reported size with 27,262,976 bytes, just above the limit of 26,214,400, without
  // having to build such a file.
  const large = Object.defineProperty(textFile("large.txt", ""), "size", { value: 26 * 1024 ** 2 });
  // Counted before the large file is added, since the earlier uploads of this test are in the list
  // as well.
  const uploads = sent("POST /api/event/101/paperwork/papers").length;
  await within(await add(large)).findByText("The file is larger than 25 MB.");
  expect(sent("POST /api/event/101/paperwork/papers")).toHaveLength(uploads);
});

test("an address that isn't safe is never opened", async () => {
  const world = new World();
  // The record is changed in place, so the API serves this address when the file is opened. The
  // screen must answer with its message instead of following it.
  agentPapers(world).find("22")!.file_url = "javascript:alert(1)";
  await openScreen(`${ADDRESS}&paper=22`, { world });
  await press("Open file", await drawer("Mira Solberg contract.pdf"));
  await screen.findByText("We could not open this file. Try again in a moment.");
});

test("a rider goes to the act's advance, and a booking takes over the offer's terms", async () => {
  const { world } = await openScreen(ADDRESS);
  // The button on the card only opens the rider's drawer; sending is a second press there.
  await press("Send the rider to the advance", await card("Juniper Vale"));
  await press("Send to the advance", await drawer("Juniper Vale rider.pdf"));
  await screen.findByText(/answers wait for you in the advance/);
  await press("Close", await drawer("Juniper Vale rider.pdf"));

  const { app: _, ...colleague } = signIn(USERS.producer, world);
  // A colleague lowers the fee to £4,000.00 in the same World, which creates the difference from
  // the offer's £4,500.00 that the dialog then names.
  await colleague.patch("event/101/talent-bookings/1", { fee_amount_cents: 400_000 });
  // Also while a file of theirs waits to be checked.
  agentPapers(world).all(({ filename }) => filename === "Orchid & Iron rider.pdf")[0]!.status = "found";
  await press("Use the offer's terms on the booking", await card("Orchid & Iron"));
  await within(await findDialog()).findByText("The booking says £4,000.00. The offer says £4,500.00.");
  await press("Use these on the booking", await findDialog());
  await screen.findByText("Booking updated");
  // The booking ends with the offer's £4,500.00, written as 450,000 cents, in place of the
  // colleague's figure.
  expect(artists(world).find("1")?.fee_amount_cents).toBe(450_000);
});
