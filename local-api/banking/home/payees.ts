// Whom an event has to pay. Once a batch pays someone, their status is that payment's.
import type { Context } from "hono";
import { capitalised } from "../../../src/kit/values/capitalised.ts";
import { readAttributes } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { payablesAt } from "../../artists/payables.ts";
import { oweOnlyDue } from "../../artists/payments-due.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankingBrandFor } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { payeePaymentOf } from "../batches.ts";
import { bankHintOf, beneficiaries, beneficiaryName, beneficiaryOf } from "../beneficiaries.ts";
import { readMoney, toMoney } from "../money.ts";
import { toActor } from "../payment-settings.ts";
import {
  payeeAccountOf,
  payeeAmountOf,
  payees,
  payeeStatusOf,
  recipientOf,
  type Owed,
  type PayeeRow,
} from "./payee-rows.ts";
import { bankRefusal, checkVersion, oncePerRequestId, refuseInvalid } from "../wire.ts";

const ROLES = ["performer", "supplier", "venue", "staff", "partner", "other"];

/** What the event owes, by whatever says so. Of an order that is paid in parts, the next. */
const suggestionsAt = (
  world: World,
  eventId: string,
): (Owed & { dueLater: number; isFinal: boolean; note: string })[] =>
  payablesAt(world, eventId)
    .filter(({ outstanding_cents }) => outstanding_cents > 0)
    .map(({ key, payee, payable_kind, what, outstanding_cents, parts, currency }) => {
      const amount = parts[0]?.cents ?? outstanding_cents;
      const isSupplier = payable_kind === "purchase_order";
      return {
        id: key,
        eventId,
        name: payee,
        role: isSupplier ? "supplier" : "performer",
        amount,
        dueLater: outstanding_cents - amount,
        currency,
        beneficiaryId: beneficiaries(world).all(
          (each) => each.brandId === world.events.find(eventId)?.ownerId && beneficiaryName(each) === payee,
        )[0]?.id,
        source: isSupplier ? "vendor_booking" : "talent_booking",
        note: capitalised(what.replaceAll("_", " ")),
        // What is left of a fee may still change on the night.
        isFinal: !/^(balance|fee)$/.test(what),
      };
    });

function toOwedAnswer(world: World, row: Owed) {
  const recipient = recipientOf(world, row);
  return {
    name: row.name,
    role: row.role,
    ...toMoney(row),
    source: row.source ?? "manual",
    beneficiary_id: recipient?.id,
    recipient: recipient && { name: beneficiaryName(recipient), bank_hint: bankHintOf(recipient) },
  };
}

const toAnswer = (world: World, row: PayeeRow) => ({
  ...toOwedAnswer(world, {
    ...row,
    amount: payeeAmountOf(world, row),
    beneficiaryId: payeeAccountOf(world, row),
  }),
  payee_id: row.id,
  note: row.note,
  status: payeeStatusOf(world, row),
  version: row.version,
  updated_by: row.updated?.by,
  updated_at: row.updated && toIso(row.updated.at),
});

type Sent = Partial<
  Record<"name" | "role" | "note" | "amount" | "currency" | "beneficiary_id" | "suggestion_id", string>
> & {
  request_id?: string;
  expected_version?: number;
};

function readPayee(world: World, brandId: string, sent: Sent) {
  const [name, role] = [sent.name?.trim() ?? "", sent.role ?? "other"];
  refuseInvalid({ name: !name && "Enter a name", role: !ROLES.includes(role) && "Choose what they do" });
  const money = readMoney(sent.amount, sent.currency);
  const recipient = sent.beneficiary_id ? beneficiaryOf(world, brandId, sent.beneficiary_id) : undefined;
  const takes = recipient?.beneficiary.bank_details.account_currency;
  refuseInvalid({ currency: !!takes && takes !== money.currency && `This recipient's account takes ${takes}` });
  return { ...money, name, role, note: sent.note, beneficiaryId: recipient?.id };
}

const ACTIONS = {
  "mark-paid-elsewhere": { from: ["open"], to: "paid_elsewhere" },
  remove: { from: ["open"], to: "removed" },
  reopen: { from: ["paid_elsewhere", "payment_failed"], to: "open" },
} as const;

export function addPayees({ app, world }: Api): void {
  const path = `${BANK}/events/:eventId/payees`;
  const eventFor = (c: Context) => bankEventOf(world, bankingBrandFor(c).id, c.req.param("eventId"));
  const listedFor = (id: string) => payees(world).all((row) => row.eventId === id && row.status !== "removed");
  /** Also what is left of something that was paid in part. */
  function suggestedFor(id: string) {
    const open = listedFor(id).filter((row) => /^(open|payment_failed)$/.test(payeeStatusOf(world, row)));
    return suggestionsAt(world, id).filter((each) => !open.some((row) => row.suggestionId === each.id));
  }
  const updatedBy = (c: Context) => ({ by: toActor(userOf(c, world)), at: world.now().getTime() });

  async function change(
    c: Context,
    from: readonly string[],
    changes: (sent: Sent, row: PayeeRow) => Partial<PayeeRow>,
  ) {
    const row = payees(world).find(c.req.param("payeeId"));
    if (eventFor(c).id !== row?.eventId) throw bankRefusal(404, "PAYEE_NOT_FOUND", "This event has no such payee");
    const sent = await readAttributes<Sent>(c);
    const before = toAnswer(world, row);
    checkVersion(sent.expected_version, before);
    if (!from.includes(before.status)) throw bankRefusal(409, "VERSION_CONFLICT", "This payee has moved on", before);
    const isReopened = row.status === "paid_elsewhere";
    Object.assign(row, changes(sent, row), { version: row.version + 1, updated: updatedBy(c) });
    if (isReopened) oweOnlyDue(world, row.eventId);
    return c.json({ item: toAnswer(world, row) });
  }

  app.get(path, (c) => {
    const { id } = eventFor(c);
    const suggestions = suggestedFor(id).map((each) => ({
      ...toOwedAnswer(world, each),
      suggestion_id: each.id,
      note: each.note,
      needs_final_amount: !each.isFinal,
    }));
    return c.json({ items: listedFor(id).map((row) => toAnswer(world, row)), suggestions });
  });

  app.post(path, async (c) => {
    const { id: eventId, ownerId: brandId } = eventFor(c);
    const sent = await readAttributes<Sent>(c);
    const row = oncePerRequestId(c, sent, () => {
      const suggestion = suggestedFor(eventId).find(({ id }) => id === sent.suggestion_id);
      if (sent.suggestion_id && !suggestion)
        throw bankRefusal(409, "PAYEE_EXISTS", "This is paid, or on the list already");
      return payees(world).create({
        ...readPayee(world, brandId, sent),
        eventId,
        source: suggestion?.source,
        suggestionId: suggestion?.id,
        suggested: suggestion?.amount,
        suggestedIn: suggestion?.currency,
        dueLater: suggestion?.dueLater,
        version: 1,
        status: "open",
        updated: updatedBy(c),
      });
    });
    return c.json({ item: toAnswer(world, row) }, 201);
  });

  app.patch(`${path}/:payeeId`, (c) => change(c, ["open"], (sent) => readPayee(world, bankingBrandFor(c).id, sent)));

  for (const [action, { from, to }] of Object.entries(ACTIONS))
    app.post(`${path}/:payeeId/${action}`, (c) =>
      change(c, from, (sent, row) => ({
        status: to,
        note: sent.note ?? row.note,
        reopenedAfter: payeePaymentOf(world, row.id)?.payment?.id,
      })),
    );
}
