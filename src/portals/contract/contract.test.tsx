/*
 * Takes a visitor through a contract link against a local world of data: signing, declining, and
 * signing when the answer gets lost. The tests change the data behind the open page or make a
 * request fail, and then check both what the page shows and, where a world is used, what the
 * stored contract holds.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { contracts } from "../../../local-api/artists/contracts.ts";
import { World } from "../../../local-api/world.ts";

const signButton = () => screen.findByRole<HTMLButtonElement>("button", { name: "Sign contract" });

test("nobody signs a contract that has changed since they read it, and a lost answer doesn't hide a signature", async () => {
  const { world, user, failNext, sent } = await openScreen("/contract/demo", { as: "visitor" });
  // This is the stored contract itself, so changing it below changes what the open page's link
  // stands for, and it shows what the server has taken in.
  const row = contracts(world).find("4")!;
  await user.click(await screen.findByRole("checkbox"));
  expect(document.title).toBe("Contract from Lantern Hall | Kestrune");
  // A single letter with spaces round it isn't enough of a name, so the button stays disabled
  // although the box is ticked.
  await fill({ "Your full name": " L " });
  expect((await signButton()).disabled).toBe(true);
  await fill({ "Your full name": "Liv Aasen" });

  // The page still holds the hash of the text it was opened with, so the signature sent next is
  // for a document that is no longer there.
  row.clauses = [{ key: "fee", title: "Fee", body: "Half of it." }];
  await press("Sign contract");
  await screen.findByText(/^This contract has changed since you opened it/);
  await screen.findByText("Half of it.");
  expect(row.status).toBe("sent");
  // Consent was given to the old text and has to be given again, while the name is still right and
  // needn't be typed twice.
  expect(screen.getByRole<HTMLInputElement>("checkbox").checked).toBe(false);
  expect(screen.getByLabelText<HTMLInputElement>("Your full name").value).toBe("Liv Aasen");

  await user.click(screen.getByRole("checkbox"));
  // The signature is stored but its answer never arrives, so the page has to find out from the
  // contract itself that it was signed.
  failNext("/sign", { status: 0, isCarriedOut: true });
  await press("Sign contract");
  await screen.findByText("You signed the contract. Thank you.");
  await screen.findByText(/^Liv Aasen signed for Mira Solberg on/);
  // An array in toMatchObject has to match in length too, so this also shows that the contract
  // wasn't signed twice.
  expect(row.signatures).toMatchObject([{ name: "Liv Aasen", on_behalf_of: "Mira Solberg" }]);
  expect(sent("/sign").at(-1)).toMatchObject({ agree: true, consent_text: expect.stringMatching(/^I have read/) });
  await press("Download signed copy");
  await waitFor(() => expect(sent("GET /api/links/contract/demo/signed-copy")).toHaveLength(1));
});

test("the other party declines with a reason", async () => {
  const world = new World();
  await openScreen("/contract/demo", { as: "visitor", world });
  await press("Decline");
  await press("Decline", await findDialog());
  // Declining without a reason leaves the dialog open and asks for one.
  await within(await findDialog()).findByText("Give a reason.");
  await fill({ "Why are you declining?": "The fee is too low" }, await findDialog());
  await press("Decline", await findDialog());
  await screen.findByText("You declined");
  expect(contracts(world).find("4")).toMatchObject({ status: "declined", void_reason: "The fee is too low" });
  expect(screen.queryByRole("button", { name: "Sign contract" })).toBeNull();
});

test("a signature without an answer counts, also where the server sends neither the contract's id nor who has signed", async () => {
  const contract = { title: "Performance", status: "sent", can_sign: true, document_sha256: "ab12" };
  const { user, failNext } = await openScreen("/contract/demo", {
    as: "visitor",
    before: ({ answerWith }) => answerWith("GET /api/links/contract/demo", { data: { contract } }),
  });
  await user.click(await screen.findByRole("checkbox"));
  await fill({ "Your full name": "Liv Aasen" });
  // Changed in place, so that the stubbed link now tells of a signed contract while the post below
  // gets no answer. With no signatures sent, the status alone has to prove it.
  Object.assign(contract, { can_sign: false, status: "counterparty_signed" });
  failNext("/sign", { status: 0 });
  await press("Sign contract");
  await screen.findByText("You signed the contract. Thank you.");
});
