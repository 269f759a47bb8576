/*
 * Serves the brand's side of capital agreements: proposing, listing and deciding them, and
 * recording the advances paid under them. A proposal passes through termsOf and recipientOf and is
 * stored as pending; approving or rejecting settles it, and only an approved agreement takes
 * advances. When the recipient's bank account is still unconfirmed, the proposal is cut short and
 * noted in a table, and the reconcile route confirms the account so that the request can be made
 * again. Handlers look up the agreement through the signed-in user's brand before they read or
 * change it.
 */
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { toApiDay } from "../../times.ts";
import { BANK, bankFor, type Bank } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { beneficiaryOf } from "../beneficiaries.ts";
import { DAY } from "../../clock.ts";
import { parseAmount, readMoney } from "../money.ts";
import { checkSecondPerson } from "../payment-settings.ts";
import { requireSca } from "../security.ts";
import { bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { HISTORY_START } from "./config.ts";
import { checkBankId, materialize, mayChange, providerFor, stillUnconfirmed } from "./providers.ts";
import { agreements, cursorPage, destinations, isShort, materializations, providers, templates } from "./records.ts";
import type { AgreementRow } from "./records.ts";
import { advancesOf, startCatchUp, toAgreement } from "./repayments.ts";

const AGREEMENTS = `${BANK}/capital/agreements`;

/**
 * Body fields as the handlers expect them. Some are wrapped in String() where they are used, so
 * that a number or boolean in the JSON compares like its text.
 */
type Sent = Record<string, string | undefined>;

/** Requests for an agreement that wait for the bank to confirm their recipient, by brand and request id. */
const interrupted = table<{ id: string; materializationId: string }>();

/**
 * Turns the request into checked terms in minor units. All problems found in the last check are
 * reported by field, while the readers above it can refuse on their own first.
 */
function termsOf({ world, brand }: Bank, sent: Sent) {
  const event = sent.event_scope === "all_events" ? undefined : bankEventOf(world, brand.id, sent.event_id);
  // An agreement for one event takes that event's main currency and ignores the one sent. Only an
  // agreement for all events uses the request's own.
  const currency = event ? mainCurrencyOf(event) : sent.currency;
  const maximum = readMoney(sent.maximum_repayment, currency, "maximum_repayment");
  // Anything other than "fixed" is read as a percentage.
  const splitType = sent.split_type === "fixed" ? ("fixed" as const) : ("percentage" as const);
  // A percentage has two decimals, as dollars have.
  const split = parseAmount(sent.split_value, splitType === "fixed" ? currency : "USD") ?? 0;
  const source = sent.repayment_source === "vault_deposits" ? "vault_deposits" : "airwallex_payments";
  const catchUpFrom = sent.catch_up_from ? Date.parse(sent.catch_up_from) : undefined;
  // Both ends are included. An unreadable date parses to NaN, which fails both comparisons and is
  // therefore refused like a future time.
  const isPast = (at: number) => at >= HISTORY_START && at <= world.now().getTime();
  // A missing, unreadable or zero share gives 0 and is refused. A fixed share may be as large as
  // the maximum repayment, and a percentage may reach 10,000, which is 100.00%; 12.50% is held as
  // 1250.
  refuseInvalid({
    split_value: (!split || split > (splitType === "fixed" ? maximum.amount : 10_000)) && "This share isn't possible",
    event_scope: source === "vault_deposits" && !!event && "Deposits repay for all events",
    catch_up_from:
      catchUpFrom !== undefined && (source !== "vault_deposits" || !isPast(catchUpFrom)) && "Choose a time in the past",
    contract_reference: isShort(sent.contract_reference, 1),
    reason: isShort(sent.reason, 10),
    acknowledge_non_reversible: String(sent.acknowledge_non_reversible) !== "true" && "Accept that this is final",
  });
  const texts = { contractReference: sent.contract_reference!, reason: sent.reason! };
  const money = { currency: maximum.currency, maximum: maximum.amount, splitType, split };
  return { ...texts, ...money, eventId: event?.id, source, catchUpFrom } satisfies Partial<AgreementRow>;
}

/**
 * Finds whose account is to be paid: a beneficiary of the brand, which takes precedence, or one of
 * the provider's destinations. Either way the account's currency must be that of the agreement.
 */
function recipientOf({ world, brand }: Bank, providerId: string, currency: string, sent: Sent) {
  const otherCurrency = `This account doesn't take ${currency}`;
  if (sent.beneficiary_id) {
    const { id, beneficiary } = beneficiaryOf(world, brand.id, sent.beneficiary_id);
    refuseInvalid({ beneficiary_id: beneficiary.bank_details.account_currency !== currency && otherCurrency });
    return { beneficiaryId: id };
  }
  const destination = destinations(world).find(sent.capital_provider_destination_id);
  // A destination that belongs to another provider yields false here and gets the same answer as
  // one without a template.
  const template = destination?.providerId === providerId && templates(world).find(destination.templateId);
  if (!template) throw bankRefusal(422, "capital_template_missing", "This destination has no bank account yet");
  refuseInvalid({ capital_provider_destination_id: destination.account_currency !== currency && otherCurrency });
  const made = materialize(world, template, brand.id);
  if (made.isConfirmed) return { beneficiaryId: made.beneficiaryId, destinationId: destination.id };
  // The key joins brand and request id, so the reconcile route finds this entry only for the same
  // brand and the same request id.
  interrupted(world).add({ id: `${brand.id}/${sent.request_id}`, materializationId: made.id });
  // Throwing ends the proposal before an agreement is created; only the note above is left for the
  // reconcile route.
  throw stillUnconfirmed();
}

export function addAgreementRoutes({ app, world }: Api): void {
  function agreementFor(c: Context, intent: "read" | "manage" = "read") {
    const bank = bankFor(c, intent);
    const row = agreements(world).find(c.req.param("agreementId"));
    // An agreement of another brand gets the same answer as one that doesn't exist, so its id
    // gives nothing away.
    if (row?.brandId !== bank.brand.id) throw bankRefusal(404, "NOT_FOUND", "There is no such agreement");
    return { bank, row };
  }
  // Whether advances can be recorded depends on who asks, so the answer is built per request and
  // not stored with the row.
  const toAnswer = ({ user }: Bank, row: AgreementRow) => ({
    ...toAgreement(world, row),
    can_record_advances: row.state === "approved" && mayChange(world, user, providers(world).find(row.providerId)!),
  });

  app.get(AGREEMENTS, (c) => {
    const bank = bankFor(c);
    const { beneficiary_id: beneficiaryId, state } = c.req.query();
    const found = agreements(world)
      .all((row) => row.brandId === bank.brand.id && (!state || row.state === state))
      .filter((row) => !beneficiaryId || row.beneficiaryId === beneficiaryId);
    // Rows are listed from the last added to the first. toReversed makes a copy, so the order of
    // the table's own result is left alone.
    const page = cursorPage(c, found.toReversed(), (row) => toAnswer(bank, row));
    return c.json({ ...page, permissions: { can_manage: true } });
  });

  app.get(`${AGREEMENTS}/:agreementId`, (c) => {
    const { bank, row } = agreementFor(c);
    return c.json({ item: toAnswer(bank, row) });
  });

  // Staff may propose too: nothing moves until the brand approves.
  app.post(AGREEMENTS, async (c) => {
    const bank = bankFor(c);
    const sent = await readAttributes<Sent>(c);
    const { id: providerId } = providerFor(c, "read", String(sent.capital_provider_id));
    const row = oncePerRequestId(c, sent, () => {
      // The terms come first because the recipient is checked against their currency. It also
      // means that a request with bad terms is refused before an account is set up for the brand.
      const terms = termsOf(bank, sent);
      const recipient = recipientOf(bank, providerId, terms.currency, sent);
      const start = {
        brandId: bank.brand.id,
        providerId,
        proposedBy: bank.user.id,
        createdAt: world.now().getTime(),
      };
      return agreements(world).create({
        ...terms,
        ...recipient,
        ...start,
        state: "pending",
        advances: [],
        repayments: [],
      });
    });
    return c.json({ item: toAnswer(bank, row) }, 201);
  });

  app.post(`${BANK}/capital/recipients/reconcile`, async (c) => {
    const { brand } = bankFor(c);
    const sent = await readAttributes<Sent>(c);
    refuseInvalid({ reason: isShort(sent.reason, 20) });
    const waiting = interrupted(world).find(`${brand.id}/${sent.request_id}`);
    const made = materializations(world).find(waiting?.materializationId);
    // The request stands only while its note and its account exist and some destination still uses
    // the account's template. Otherwise the user has to start over.
    if (!made || !destinations(world).all(({ templateId }) => templateId === made.templateId).length)
      throw bankRefusal(409, "capital_agreement_request_discarded", "This request no longer stands. Start again.");
    // The bank's id is checked before the account is marked as confirmed. recipientOf accepts the
    // account on the strength of that mark alone.
    checkBankId(made, sent.beneficiary_id);
    made.isConfirmed = true;
    return c.json({ materialization_id: Number(made.id) });
  });

  // Both decisions share one handler and need the right to manage and a reason. Approval alone
  // also asks for a second person, where the brand requires one, and for strong authentication.
  for (const [action, state] of [
    ["approve", "approved"],
    ["reject", "rejected"],
  ] as const)
    app.post(`${AGREEMENTS}/:agreementId/${action}`, async (c) => {
      const { bank, row } = agreementFor(c, "manage");
      refuseInvalid({ reason: isShort((await readAttributes<Sent>(c)).reason, 10) });
      if (state === "approved") {
        checkSecondPerson(bank, row.proposedBy);
        requireSca(c, bank.brand.id);
      }
      // Only a pending agreement changes. The same decision sent twice skips this block and is
      // answered with the row as it stands, so a catch-up isn't started again; the opposite
      // decision meets the 409 below.
      if (row.state === "pending") {
        Object.assign(row, { state, decidedBy: bank.user.id });
        if (state === "approved" && row.catchUpFrom) startCatchUp(world, row, row.catchUpFrom);
      }
      if (row.state !== state) throw bankRefusal(409, "ALREADY_DECIDED", `This agreement is already ${row.state}`);
      return c.json({ item: toAnswer(bank, row) });
    });

  // The common gate for recording and reversing advances: the agreement is the brand's, the user
  // may change its provider, it is approved, and a reason is given.
  async function readAdvanceChange(c: Context) {
    const { row } = agreementFor(c);
    providerFor(c, "change", row.providerId);
    if (row.state !== "approved") throw bankRefusal(409, "NOT_APPROVED", "This agreement hasn't been approved");
    const sent = await readAttributes<Sent>(c);
    refuseInvalid({ reason: isShort(sent.reason, 10) });
    return { row, sent };
  }

  app.get(`${AGREEMENTS}/:agreementId/advances`, (c) => c.json(advancesOf(agreementFor(c).row)));

  app.post(`${AGREEMENTS}/:agreementId/advances`, async (c) => {
    const { row, sent } = await readAdvanceChange(c);
    const id = oncePerRequestId(c, sent, () => {
      const { paid_on: paidOn = "", provider_reference: reference } = sent;
      const { amount } = readMoney(sent.amount, row.currency);
      // The limit is the day one day from now, so tomorrow's date still passes. Days are compared
      // as text.
      const isFuture = paidOn > toApiDay(world.now().getTime() + DAY);
      refuseInvalid({ paid_on: (!Date.parse(paidOn) || isFuture) && "Choose a day that has come" });
      // push returns the new length, which is also the id just given: with two advances present,
      // the third gets id 3 and 3 is returned. This holds because advances are marked as reversed
      // and never taken out of the list here.
      return row.advances.push({ id: row.advances.length + 1, amount, paidOn, reference });
    });
    return c.json({ item: { id } }, 201);
  });

  app.post(`${AGREEMENTS}/:agreementId/advances/:entryId/reverse`, async (c) => {
    const { row, sent } = await readAdvanceChange(c);
    const { id } = oncePerRequestId(c, sent, () => {
      // An advance that is already reversed isn't found, so it can't be reversed a second time.
      const advance = row.advances.find((each) => String(each.id) === c.req.param("entryId") && !each.isReversed);
      if (!advance) throw bankRefusal(409, "NOT_REVERSIBLE", "There is no such advance to reverse");
      // The row stays in the list with a mark, which lets the provider's export show it as
      // reversed.
      return Object.assign(advance, { isReversed: true });
    });
    return c.json({ item: { id } });
  });
}
