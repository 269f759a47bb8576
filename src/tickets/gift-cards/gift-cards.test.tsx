/*
 * Checks gift certificates from the typed amount to the message a recipient gets. The first test
 * calls the conversion of form values directly. The others open the event's screen on a local API
 * whose state lies in a `World`, act as a user would, and then look at the screen, the requests
 * sent or the messages delivered. Where a test changes that world after the screen has opened, it
 * plays the part of a colleague.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { BLANK_TEMPLATE, emailTemplates } from "../../../local-api/messaging/email-templates.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { giftCards } from "../../../local-api/tickets/passes/gift-cards.ts";
import { World } from "../../../local-api/world.ts";
import { NEW_GIFT_CARD, toGiftCardAttributes } from "./gift-cards";

test.each([
  ["amount", "GBP", "en-GB", ["12.5", "12.50", "20"], { amount: [12.5, 20], ticketGroupId: null, groupItemPrice: 0 }],
  ["amount", "KWD", "de", ["1,125"], { amount: [1.125] }],
  ["amount", "JPY", "en-GB", ["3,000"], { amount: [3000] }],
  ["ticket", "JPY", "en-GB", ["20"], { amount: null, ticketGroupId: "300", groupItemPrice: 1250 }],
] as const)(
  "a certificate of the kind %s in %s sends only its own worth",
  (selectedFlag, currency, locale, amount, body) => {
    // The fields of both kinds are filled at once, so a value left over from the other kind would
    // show up in the body.
    const values = { ...NEW_GIFT_CARD, selectedFlag, amount: [...amount], ticketGroupId: "300", groupItemPrice: 1250 };
    expect(toGiftCardAttributes(values, currency, locale)).toMatchObject(body);
  },
);

// Follows one certificate through its life, as each step needs the state that the one before has
// left.
test("a certificate outlives a failed save, is issued by file, and can't be deleted from then on", async () => {
  const { user, world, failNext, sent } = await openScreen("/event/102/gift-cards");
  const ofBrand = { id: "900", brandId: "10", eventId: null, name: "Present", subject: "For you" };
  // The template belongs to the brand and to no event, so the dialog can offer it only through the
  // brand's list.
  emailTemplates(world).add({ ...BLANK_TEMPLATE, ...ofBrand });
  await press("Create Gift Certificate");
  let dialog = await findDialog();
  await choose("Gift Certificate Type", "Amount", dialog);
  await choose("Duration (months)", "6", dialog);
  // The space ends the first amount and Enter the second. The later choice of £35.50 depends on
  // both having been taken.
  await user.type(screen.getByLabelText(/^Amount \(press/), "20 35.5{Enter}");
  // One request fails, so pressing the button again in the same dialog, without typing anything
  // anew, has to succeed.
  failNext("POST /api/event/102/gift-card", { status: 422, message: "Not today" });
  await press("Create Gift Certificate", dialog);
  await screen.findByText("Not today");
  await press("Create Gift Certificate", dialog);

  await press("Issue Gift Certificates");
  dialog = await findDialog();
  await choose("Certificate Amounts", "£35.50", dialog);
  await choose("Email Templates", "Present", dialog);
  await user.type(screen.getByLabelText("Note"), "Paid by phone");
  await user.click(screen.getByText("Upload Recipients"));
  await press("Add from CSV");
  await chooseFile("fans.csv", Array.from({ length: 500 }, (_, at) => `Fan,No ${at},fan${at}@post.example`).join("\n"));
  await press("OK");
  // The button bears the plural because the recipients come from a file. For a typed recipient it
  // is singular, as in the tests below.
  await press("Issue Gift Certificates", dialog);
  await screen.findByText("500 gift certificates issued");
  // The subject proves that the brand's template was used. The code differs from one certificate
  // to the next, so any string will do.
  const certificate = { subject: "For you", text: "£35.50", code: expect.any(String) };
  expect(lastMessageTo(world, "fan0@post.example")).toMatchObject(certificate);

  await user.click(await screen.findByRole("tab", { name: "Certificate types" }));
  await press(/actions/i, await screen.findByRole("tabpanel"));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await screen.findByText("Gift certificate has already been used.");
  // The refusal comes before a request is made: the list of sent deletions stays empty.
  expect(sent("DELETE")).toEqual([]);
});

test("a list with a row twice, or one that has grown since it was issued, can go once to each recipient", async () => {
  const { user, sent } = await openScreen("/event/101/gift-cards");
  // The rounds build on each other. The first lists Ann twice, drops one row and issues to her.
  // The second lists Ann and Bo, finds that Ann has one by now, and issues to Bo alone.
  for (const [names, notice] of [
    [["Ann", "Ann"], "1 row repeats another one, so its recipient will get the same again."],
    [["Ann", "Bo"], "1 recipient already has one and will get another."],
  ] as const) {
    await press("Issue Gift Certificates");
    const dialog = await findDialog();
    await choose("Certificate Amounts", "£50.00", dialog);
    await user.click(screen.getByText("Upload Recipients"));
    await press("Add from CSV");
    await chooseFile("thanks.csv", names.map((name) => `${name},Lee,${name}@post.example`).join("\n"));
    await press("OK");
    await screen.findByText(notice);
    await press("Remove from list");
    await press("Issue Gift Certificates", dialog);
    // The dialog has to be gone before the next round looks for a new one.
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  }
  const issues = sent("POST /api/event/101/gift-card/issue");
  // Arrays must match in length too, so this asks for exactly two requests with one recipient
  // each.
  expect(issues).toMatchObject(
    ["Ann", "Bo"].map((firstName) => ({ data: { attributes: { recipients: [{ firstName }] } } })),
  );
});

test("once tickets of a type were given out, their certificate stays for that type", async () => {
  const { user } = await openScreen("/event/104/gift-cards");
  // Opens the edit dialog of the event's certificate and returns its ticket type field. It is
  // called before and after issuing, so that the two states can be compared.
  const openType = async () => {
    await user.click(await screen.findByRole("tab", { name: "Certificate types" }));
    await press(/actions/i, await screen.findByRole("tabpanel"));
    await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
    return screen.findByLabelText<HTMLInputElement>("Ticket Type");
  };
  expect((await openType()).disabled).toBe(false);
  await press("Cancel", await findDialog());
  await press("Issue Gift Certificates");
  // No type or quantity is filled in: a lone type is chosen from the start, and the quantity
  // begins at 1.
  await fill({ "First name": "Ann", "Last name": "Lee", Email: "ann@post.example" }, await findDialog());
  await press("Issue Gift Certificate", await findDialog());
  await screen.findByText("1 gift certificate issued");
  expect((await openType()).disabled).toBe(true);
});

test("whoever issues certificates for a cancelled event reads that they buy nothing", async () => {
  const world = new World();
  // Changed before the screen opens, so the event is already cancelled when it is first read.
  world.events.change("101", { flagCancelled: true });
  await openScreen("/event/101/gift-cards", { world });
  await press("Issue Gift Certificates");
  await screen.findByText("This event is cancelled. Nobody can buy tickets with these certificates.");
});

test("an unused certificate is deleted", async () => {
  const { user } = await openScreen("/event/104/gift-cards?tab=types");
  await screen.findByText("Pottery Wheel");
  await press(/actions/i, await screen.findByRole("tabpanel"));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  // Here the menu item leads to a dialog that asks again, whereas a used certificate gets a notice
  // instead.
  await press("Delete", await findDialog());
  await screen.findByText("No gift certificates yet");
});

test("who chose an amount that a colleague has taken away meanwhile chooses among those of now", async () => {
  const { user, world } = await openScreen("/event/101/gift-cards");
  await press("Issue Gift Certificates");
  const dialog = await findDialog();
  await choose("Certificate Amounts", "£50.00", dialog);
  // The same text goes into the three fields, as this test doesn't depend on the name.
  for (const label of ["First name", "Last name", "Email"])
    await user.type(screen.getByLabelText(label), "ann@post.example");
  // Changed behind the open dialog, which still holds £50.00 as its choice. The refusal has to
  // bring in the new amounts, or £60.00 couldn't be chosen below.
  giftCards(world).find("1")!.amount = [25, 60];
  await press("Issue Gift Certificate", dialog);
  await screen.findByText("Choose one of the certificate's amounts");
  await screen.findByText("£25.00 or £60.00");
  await choose("Certificate Amounts", "£60.00", dialog);
});
