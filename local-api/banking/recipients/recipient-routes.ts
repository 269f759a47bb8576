/*
 * Adds and edits the people a brand pays, and moves their trust through request, approval and
 * revocation. New and edited details pass the same check, then the security confirmation, and only
 * then reach the row. Trust belongs to the bank details: changing those takes it away, even while
 * an approval is under way. Approving and revoking finish later on the world's clock, so their
 * answers show the state in between.
 */
import type { Context } from "hono";
import type { Api } from "../../api.ts";
import { BANK, bankFor } from "../account.ts";
import { beneficiaries, beneficiaryOf, toBeneficiaryAnswer, type BeneficiaryRow } from "../beneficiaries.ts";
import { beneficiarySchema, checkBeneficiary } from "../beneficiary-schema.ts";
import { requireSca } from "../security.ts";
import { bankRefusal, oncePerRequestId } from "../wire.ts";

const TRUST_TAKES = 2000;

/** `before` with a difference laid over it, in which null clears. */
function merged(before: unknown, change: unknown): unknown {
  // Lists and plain values replace the old one whole; only objects are merged. `{ a: { x: 1, y: 2
  // }, b: 3 }` changed by `{ a: { y: null }, b: 4 }` gives `{ a: { x: 1 }, b: 4 }`.
  if (!change || typeof change !== "object" || Array.isArray(change)) return change;
  const changed = Object.entries(change).map(([key, value]) => [key, merged(Object(before)[key], value)]);
  const all = Object.entries({ ...Object(before), ...Object.fromEntries(changed) });
  return Object.fromEntries(all.filter(([, value]) => value !== null));
}

function checked(sent: unknown) {
  // Lets just these three fields through, so a request can't set `trust` or `brandId`. It also
  // puts back the null `nickname` that `merged` drops.
  const { nickname = null, transfer_methods, beneficiary } = sent as Partial<BeneficiaryRow>;
  const account = { transfer_methods, beneficiary };
  checkBeneficiary(account);
  return { ...account, nickname } as Pick<BeneficiaryRow, "nickname" | "transfer_methods" | "beneficiary">;
}

export function addRecipientRoutes({ app, world }: Api): void {
  const ONE = `${BANK}/beneficiaries/:beneficiaryId`;

  app.post(`${BANK}/beneficiaries/schema`, async (c) => {
    bankFor(c);
    return c.json(beneficiarySchema(await c.req.json()));
  });

  app.post(`${BANK}/beneficiaries`, async (c) => {
    const bank = bankFor(c, "manage");
    const sent = await c.req.json();
    const account = checked(sent);
    requireSca(c, bank.brand.id);
    const row = oncePerRequestId(c, sent, () =>
      beneficiaries(world).create({
        ...account,
        brandId: bank.brand.id,
        createdAt: world.now().getTime(),
        trust: { state: "untrusted" },
      }),
    );
    return c.json({ item: toBeneficiaryAnswer(bank, row) }, 201);
  });

  function ownRecipient(c: Context) {
    const bank = bankFor(c, "manage");
    const row = beneficiaryOf(world, bank.brand.id, c.req.param("beneficiaryId"));
    if (row.promoter_recipient || row.isCapital)
      throw bankRefusal(409, "RECIPIENT_MANAGED_ELSEWHERE", "Only the account's holder can change this recipient");
    return { bank, row };
  }

  app.patch(ONE, async (c) => {
    const { bank, row } = ownRecipient(c);
    const next = checked(merged(row, await c.req.json()));
    requireSca(c, bank.brand.id);
    // Compares text, so the order of keys counts. `merged` keeps the old order and puts new keys
    // last. This has to come before `Object.assign` overwrites the row.
    const isOtherAccount =
      JSON.stringify(next.beneficiary.bank_details) !== JSON.stringify(row.beneficiary.bank_details);
    // The new object also stops a pending `pass`, which looks for its own. A recipient under
    // review stays so, as an edit mustn't lift that.
    if (isOtherAccount && row.trust.state !== "review_required") row.trust = { state: "untrusted" };
    return c.json({ item: toBeneficiaryAnswer(bank, Object.assign(row, next)) });
  });

  /** The bank takes a moment; an edit in the meantime has the last word. */
  function pass(row: BeneficiaryRow, state: "approving" | "revoking", end: "trusted" | "untrusted") {
    // Holds on to this very object: if anything has put another in its place by the time the clock
    // fires, the late result is dropped.
    const passing = (row.trust = { state });
    world.clock.after(TRUST_TAKES, () => {
      if (row.trust === passing) row.trust = { state: end };
    });
  }

  app.post(`${ONE}/trust/:action{request|approve|reject|revoke}`, async (c) => {
    const { bank, row } = ownRecipient(c);
    const action = c.req.param("action") as "request" | "approve" | "reject" | "revoke";
    const { action_id: actionId } = await c.req.json();
    const item = toBeneficiaryAnswer(bank, row);
    const isDecision = action === "approve" || action === "reject";
    // A decision has to name the request it is about, so one meant for an earlier request can't
    // settle a newer one.
    if (!item.trust[`can_${action}`] || (isDecision && actionId !== item.trust.id))
      throw bankRefusal(409, "TRUST_ACTION_NOT_ALLOWED", "This can't be done for this recipient now", item);
    // Rejecting gives no trust, so it alone goes without the confirmation.
    if (action !== "reject") requireSca(c, bank.brand.id);

    if (action === "request")
      row.trust = { state: "requested", actionId: `trust_${crypto.randomUUID()}`, requestedBy: bank.user.id };
    if (action === "reject") row.trust = { state: "untrusted" };
    if (action === "approve") pass(row, "approving", "trusted");
    if (action === "revoke") pass(row, "revoking", "untrusted");
    return c.json({ item: toBeneficiaryAnswer(bank, row) });
  });
}
