/*
 * Covers recipients on two levels. The first tests call the schema, form value and trust functions
 * directly, with records parsed as the bank's answers are. The later ones open the list in a local
 * copy of the bank, work it as a user would, and then look at the screen or into that bank's own
 * rows. Writes there pass the security check before their result is looked for.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse, UnreadableAnswer } from "@/kernel/api/record";
import { passSecurityCheck } from "@/test/bank";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { beneficiaries } from "../../../local-api/banking/beneficiaries.ts";
import { beneficiarySchema } from "../../../local-api/banking/beneficiary-schema.ts";
import { Beneficiary } from "./beneficiary";
import { buildSchemaRequest, flattenSchema } from "../beneficiary-schema";
import { buildBeneficiaryPayload, toBeneficiaryFormValues, type BeneficiaryFormValues } from "../beneficiary-values";
import { trustActionsOf } from "./trust";

const PAGE = "/brand/10/banking/beneficiaries";

/**
 * A saved US account turned into form values. It sets neither a company's nor a person's own name,
 * so tests can see what is filled in from `account_name`.
 */
const valuesOf = (account_name: string, entity_type = "COMPANY") => {
  const place = { bank_country_code: "US", account_currency: "USD" };
  const bank_details = { ...place, account_name, account_number: "440019276", account_routing_value1: "123456780" };
  const beneficiary = { entity_type, bank_details };
  return toBeneficiaryFormValues(parse(Beneficiary, { id: "1", nickname: "Agent", beneficiary }));
};
/**
 * The schema is asked for with the same values, so the fields that count follow the country,
 * currency and transfer methods under test. Without `initial` the body is that of a create, with
 * it the difference.
 */
const bodyOf = (values: BeneficiaryFormValues, initial?: BeneficiaryFormValues) =>
  buildBeneficiaryPayload(values, flattenSchema(beneficiarySchema(buildSchemaRequest(values))), initial);

const schema = { fields: [{ path: "beneficiary.address.city" }] };

// The same field bare, in an array, under `data` and under `item` must flatten alike.
test.each([[schema], [[schema]], [{ data: schema }], [{ item: schema }]])("the bank asks for a town in %j", (answer) =>
  expect(flattenSchema(answer)).toMatchObject([{ path: "beneficiary.address.city", section: "Address" }]),
);

// An empty `fields` is a valid answer, but a body without the key has to throw, or a form would
// quietly lose its fields.
test("a schema without fields isn't taken for a bank that asks for nothing", () => {
  expect(flattenSchema({ fields: [] })).toEqual([]);
  expect(() => flattenSchema({ message: "OK" })).toThrow(UnreadableAnswer);
});

test.each([
  ["Blue Heron Inc", "COMPANY", { company_name: "Blue Heron Inc" }],
  ["Cher", "PERSONAL", { first_name: "Cher", last_name: "Cher" }],
  ["Mary Ann Evans", "PERSONAL", { first_name: "Mary Ann", last_name: "Evans" }],
])("missing names come from the account's name %s", (name, type, names) => {
  // The last word becomes the last name and the rest the first, so "Mary Ann Evans" splits into
  // "Mary Ann" and "Evans". A single word such as "Cher" fills both.
  expect(valuesOf(name, type).beneficiary).toMatchObject(names);
});

test("an edit sends only the difference, with null for what is cleared or no longer asked for", () => {
  const saved = valuesOf("Blue Heron Inc");
  // `valuesOf` names no routing type, so "aba" is added on the way to the body.
  expect(bodyOf(saved).beneficiary?.bank_details?.account_routing_type1).toBe("aba");
  expect(bodyOf(saved, saved)).toEqual({});
  // A nickname of blanks counts as cleared: "Agent" becomes null rather than " ".
  expect(bodyOf({ ...saved, nickname: " " }, saved)).toEqual({ nickname: null });
  // With SWIFT alone the routing fields are no longer asked for. They go out as null, since a
  // field left out of an edit means that it is unchanged.
  expect(bodyOf({ ...saved, transfer_methods: ["SWIFT"] }, saved)).toEqual({
    transfer_methods: ["SWIFT"],
    beneficiary: { bank_details: { account_routing_type1: null, account_routing_value1: null } },
  });
});

test("the account's name follows a recipient who is paid through a company from now on", () => {
  const saved = valuesOf("Nadia Rahman", "PERSONAL");
  expect(bodyOf(saved, saved)).toEqual({});
  const change = { entity_type: "COMPANY" as const, company_name: "Rahman Stage Ltd" };
  const nameIn = (values: BeneficiaryFormValues) =>
    bodyOf({ ...values, beneficiary: { ...values.beneficiary, ...change } }, values).beneficiary?.bank_details;
  // The saved account name equals the person's own name, so it moves along to the company's.
  expect(nameIn(saved)).toEqual({ account_name: "Rahman Stage Ltd" });
  const { beneficiary: who } = saved;
  const other = { ...who, bank_details: { ...who.bank_details, account_name: "N Rahman & T Rahman" } };
  // A joint account's name differs from the person's own, so it stays as typed and no bank details
  // are sent.
  expect(nameIn({ ...saved, beneficiary: other })).toBeUndefined();
});

// Approving and rejecting need the id of the waiting request, so the second case yields nothing
// despite its flags. The third is empty because of the promoter: revoking is permitted by the
// `true` passed below.
test.each([
  [{ trust: { id: "t", can_approve: true, can_reject: true } }, ["approve", "reject"]],
  [{ trust: { can_approve: true, can_reject: true } }, []],
  [{ trust: { can_request: true, can_revoke: true }, promoter_recipient: { promoter_id: "1" } }, []],
])("the trust steps of %j", (sent, steps) => {
  expect(trustActionsOf(parse(Beneficiary, { id: "1", ...sent }), true)).toEqual(steps);
});

test("the fields follow the bank's country, and a bad IBAN is told at its field", async () => {
  const { world } = await openScreen(`${PAGE}?create=1`);
  await screen.findByLabelText(/Sort code/);
  const dialog = await findDialog();
  // Filled in before the country changes, so that the final comparison also proves that a hidden
  // field's value isn't sent.
  await fill({ "Sort code": "40-12-76" }, dialog);
  await choose(/Bank country/, /Germany/, dialog);
  const iban = await screen.findByLabelText(/IBAN/);
  expect(screen.queryByLabelText(/Sort code/)).toBeNull();
  const place = { "Company name": "Tonhalle GmbH", "Street address": "Kanalweg 4", City: "Berlin" };
  // Only the last digit differs from the good IBAN further down, which is enough to break its
  // check digits.
  await fill({ ...place, IBAN: "DE89 3704 0044 0532 0130 01" }, dialog);
  await press("Create recipient", dialog);
  await screen.findByText(/isn't a valid IBAN/);
  // Well formed, but its GB prefix contradicts the chosen Germany, which calls for a message of
  // its own.
  await fill({ IBAN: "GB29 NWBK 6016 1331 9268 19" }, dialog);
  await press("Create recipient", dialog);
  await screen.findByText(/bank in another country/);
  expect(iban.getAttribute("aria-invalid")).toBe("true");

  await fill({ IBAN: "de89 3704 0044 0532 0130 00" }, dialog);
  await press("Create recipient", dialog);
  await passSecurityCheck(world);
  await screen.findByRole("button", { name: "Tonhalle GmbH" });
  // `toEqual` admits no further defined fields, so the sort code must be gone. The currency has
  // followed the country, the account name the company, and the IBAN is stored in capitals without
  // spaces.
  expect(beneficiaries(world).all().at(-1)?.beneficiary.bank_details).toEqual({
    bank_country_code: "DE",
    account_currency: "EUR",
    account_name: "Tonhalle GmbH",
    iban: "DE89370400440532013000",
  });
});

test("a recipient is paid from the list", async () => {
  const { user } = await openScreen(PAGE);
  const row = (await screen.findByText("Maruyama Stage KK")).closest("tr")!;
  // The row's last button opens its menu.
  await user.click(within(row).getAllByRole("button").at(-1)!);
  await user.click(await screen.findByRole("menuitem", { name: "Pay" }));
  const dialog = await screen.findByRole("dialog", { name: "Pay someone" });
  await within(dialog).findByText("Maruyama Stage KK");
  within(dialog).getByText("SWIFT transfer");
  expect(within(dialog).getByRole("combobox", { name: /^Currency/ }).textContent).toContain("JPY");
});

test("new bank details end a recipient's trust", async () => {
  const { world } = await openScreen(PAGE);
  await press("Quayside Properties Ltd");
  await press("Edit");
  await screen.findByLabelText(/Sort code/);
  // Saving stays disabled until something differs from the saved record.
  expect(screen.getByRole("button", { name: "Save changes" })).toHaveProperty("disabled", true);
  await fill({ "Account number": "11112222" }, await findDialog());
  await press("Save changes");
  await passSecurityCheck(world);
  // The list shows the last four digits of the new number, 11112222.
  const row = (await screen.findByText("GBP •••• 2222")).closest("tr")!;
  within(row).getByText("Not trusted yet");
});

test("a nickname that is saved again after a lost answer leaves the account number that a colleague has corrected", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await press("Quayside Properties Ltd");
  await press("Edit");
  await screen.findByLabelText(/Sort code/);
  const dialog = await findDialog();
  await fill({ Nickname: "The hall" }, dialog);
  // Changes the local bank's row behind the open form, which has already loaded the old number.
  const [row] = beneficiaries(world).all(({ beneficiary }) => beneficiary.company_name === "Quayside Properties Ltd");
  row!.beneficiary.bank_details.account_number = "55556666";
  // Status 0 stands for an answer that never came, so the form can't know whether the save took
  // effect.
  failNext(/^(PUT|PATCH|POST) .*beneficiaries/, { status: 0 });
  await press("Save changes");
  await screen.findByText(/may have been saved/);
  await press("Save changes");
  await passSecurityCheck(world);
  await waitFor(() => expect(row).toMatchObject({ nickname: "The hall" }));
  // The repeated save may carry the nickname alone. Sending the whole form would put the old
  // account number back.
  expect(row!.beneficiary.bank_details.account_number).toBe("55556666");
});

test("a second person approves a request for trust", async () => {
  const { world, user } = await openScreen(PAGE);
  const row = (await screen.findByText("Avon Event Security")).closest("tr")!;
  await user.click(within(row).getAllByRole("button").at(-1)!);
  await user.click(await screen.findByRole("menuitem", { name: "Approve" }));
  await press("Approve", await findDialog());
  await passSecurityCheck(world);
  // The approval may be under way or complete by the time the row is read, so either text will do.
  await waitFor(() => expect(row.textContent).toMatch(/Being approved|Trusted/));
});
