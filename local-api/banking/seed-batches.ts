// The seeded batches that were sent, as their payments.
import { DAY } from "../clock.ts";
import { USERS } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import { draftPayment, type PaymentRow } from "./payment-record.ts";
import { seedBeneficiaries } from "./seed-beneficiaries.ts";
import { seedPayments } from "./seed-history.ts";

/**
 * The key is the number in the batch's id, so 4 is `batch_4`.
 */
export const SENT_BATCHES = { 1: "Rent and crew", 4: "Hire and artist fee", 5: "Stage hire", 6: "Spring headliner" };

/** The ledger's past payments, some of them sent in batches, and those of batches that have moved no money. */
export function seedAllPayments(world: World): PaymentRow[] {
  const paid = seedPayments(world);
  // The rows are those of `paid` themselves, not copies, so a `sourceId` set on one below shows in
  // the result.
  const paidTo = (id: string) => paid.filter(({ beneficiaryId }) => beneficiaryId === id);
  const crewOn = ({ createdAt }: PaymentRow) =>
    paidTo("ben_4").find((row) => toApiDay(row.createdAt) === toApiDay(createdAt));
  // Rent falls on days 3, 33, 63 and so on, crew pay on days 6, 13, 20 and so on. Day 153 is the
  // first that they share, so the seeded history has to reach beyond it for this batch to exist.
  const rent = paidTo("ben_1").findLast(crewOn)!;
  for (const row of [rent, crewOn(rent)!]) row.sourceId = "batch_1";
  const hire = Object.assign(paidTo("ben_2").at(-1)!, { sourceId: "batch_4" });

  const now = world.startedAt.getTime();
  // prettier-ignore
  const unpaid = [
    [4, "ben_6", 900_000, "USD", "performer", hire.createdAt, undefined],
    [5, "ben_7", 450_000, "JPY", "venue", now - 9 * DAY, undefined],
    [6, "ben_5", 150_000, "EUR", "performer", now - 4 * DAY, toApiDay(now + 75 * DAY)],
  ] as const;
  // The ids go on from the paid ones: after 60 payments these are 61, 62 and 63. The one with a
  // `payOn` is scheduled, and the two without have failed.
  const others = unpaid.map(([batch, beneficiaryId, amount, currency, purpose, at, payOn], place): PaymentRow => {
    const recipient = seedBeneficiaries(world).find(({ id }) => id === beneficiaryId)!;
    const order = { brandId: SEEDED.brandId, beneficiaryId, amount, currency, purpose, payOn };
    const origin = { reference: SENT_BATCHES[batch], sourceId: `batch_${batch}`, createdBy: USERS.owner.id };
    return {
      ...draftPayment({ ...order, ...origin }, recipient, at),
      id: String(paid.length + place + 1),
      status: payOn ? "SCHEDULED" : "FAILED",
      failure: payOn ? undefined : { code: "INSUFFICIENT_FUNDS", message: `Your ${currency} balance was too low` },
    };
  });
  // Batch 4's failed payment has the time of the hire that was paid with it, so it belongs among
  // the older rows although its id is higher.
  return [...paid, ...others].toSorted((a, b) => a.createdAt - b.createdAt);
}
