// A brand's owners approve or reject the accounts of the promoters that it owes money.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { beneficiaries } from "../../banking/beneficiaries.ts";
import { requireSca } from "../../banking/security.ts";
import { sendMessage } from "../../outside/messages.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { roleOn } from "../../teams.ts";
import { toIsoOrNull } from "../../times.ts";
import type { BrandRow } from "../../world.ts";
import { COMMISSION, promoterOf } from "../commission/people.ts";
import { displayOf, payees, reviewOf, reviews, SECURITY_WAIT, trustStateOf, type Review } from "./payees.ts";

const RECIPIENTS = `${COMMISSION}/brand/:id/recipients`;

/**
 * Runs the checks that the list and both decisions share: the right to manage the brand first,
 * then both promoter switches. It refuses by throwing, so a caller that gets a result may go on.
 */
function reviewerOf(c: Context) {
  const { world } = c.var;
  const brand = brandFor(c, "brand.manage");
  if (!brand.flagEnablePromoterCommission || !brand.flagEnablePromoterPayouts)
    throw new Refusal(403, "Paying promoters isn't switched on for this brand", { code: "not_available" });
  const userId = userOf(c, world).id;
  // Not a right of the table's: the platform's staff, who have all of those, decide nothing here.
  const isOwner = roleOn(world, userId, "brand", brand.id) === "owner";
  // Gives a refusal code, or null where the user may decide. The owner test comes first, so a
  // manager who looks at their own details gets "owner_only", not "own_details".
  const whyNot = ({ customerId }: Review) => (!isOwner ? "owner_only" : customerId === userId ? "own_details" : null);
  return { brand, isOwner, whyNot };
}

/** A route that decides about details which wait for it. */
const deciding =
  (decide: (review: Review, c: Context, brand: BrandRow, reason: string) => void) => async (c: Context) => {
    const { brand, whyNot } = reviewerOf(c);
    const sent = await readAttributes<{ action_id?: number; reason?: string }>(c);
    const review = reviews(c.var.world).find(c.req.param("recipientId"));
    // A missing review gives undefined here, so an unknown id and another brand's review get the
    // same 404.
    if (review?.brandId !== brand.id) throw new Refusal(404, "These details are gone", { code: "recipient_not_found" });
    const code = whyNot(review);
    if (code) throw new Refusal(403, "You may not decide about these details", { code });
    // Nothing in this callback awaits, so no other request can decide between the check of the
    // outcome and the write.
    const state = oncePerRequestKey(c, c.var.world, () => {
      // Any outcome closes a review, "superseded" too. The comparison is strict: for review "4"
      // the body must carry the number 4, and the string "4" or no action_id gives a 409.
      if (review.outcome || sent.action_id !== Number(review.id)) throw new Refusal(409, "These details have changed");
      decide(review, c, brand, String(sent.reason ?? "").trim());
      return review.outcome;
    });
    return c.json({ data: { state } });
  };

export function addBankReviewRoutes({ app, world }: Api): void {
  app.get(RECIPIENTS, (c) => {
    const { brand, isOwner, whyNot } = reviewerOf(c);
    // The results are dropped. The calls count only for what they do to the reviews, so they must
    // stay ahead of the read below.
    for (const { id, accounts } of payees(world).all())
      for (const { currency } of accounts) reviewOf(world, brand.id, id, currency);
    const isWaitingOnly = c.req.query("status") === "waiting";
    // A review without an outcome is waiting. Without the filter, decided and superseded ones are
    // listed as well.
    const found = reviews(world).all(({ brandId, outcome }) => brandId === brand.id && !(isWaitingOnly && outcome));
    const page = pageOf(
      found.toSorted((one, other) => other.requestedAt - one.requestedAt),
      c.req.query(),
      25,
    );
    // A client sends action_id back to decide, and it turns null once there is an outcome. The
    // flag can_approve tells only whether this user may decide: during the security wait it can be
    // true while state says "cooling_down" and ready_at gives the end.
    const data = page.rows.map((review) => ({
      recipient_id: Number(review.id),
      customer_id: review.customerId,
      name: promoterOf(world, review.customerId).name,
      currency: review.currency,
      display: displayOf(review.details),
      bank_country_code: review.details.beneficiary.bank_details.bank_country_code,
      changed_from: review.changedFrom,
      requested_at: toIsoOrNull(review.requestedAt),
      trust: {
        action_id: review.outcome ? null : Number(review.id),
        state: trustStateOf(world, review),
        ready_at: toIsoOrNull(review.requestedAt + SECURITY_WAIT),
        can_approve: !review.outcome && !whyNot(review),
        cannot_approve_reason: review.outcome ? null : whyNot(review),
      },
    }));
    return c.json({ data, meta: { ...paged.meta(page).meta, is_owner: isOwner } });
  });

  app.post(
    `${RECIPIENTS}/:recipientId/approve`,
    deciding((review, c, brand) => {
      const beside = { ready_at: toIsoOrNull(review.requestedAt + SECURITY_WAIT) };
      // A refusal here or in the next step comes before the first write, so the review stays
      // undecided and can be approved later.
      if (trustStateOf(world, review) === "cooling_down")
        throw new Refusal(422, "The security wait isn't over", { code: "cooling_down", beside });
      requireSca(c, brand.id);
      review.outcome = "approved";
      // The deep copy keeps the new beneficiary and the review from sharing nested objects. The
      // named fields follow the spread, so they win over fields of the same name in the details.
      beneficiaries(world).create({
        ...structuredClone(review.details),
        brandId: brand.id,
        createdAt: +world.now(),
        nickname: null,
        trust: { state: "trusted" },
        promoter_recipient: { promoter_id: review.customerId },
      });
    }),
  );

  app.post(
    `${RECIPIENTS}/:recipientId/reject`,
    deciding((review, _, brand, reason) => {
      // The reason arrives trimmed, so spaces don't count towards the 10 to 500 characters.
      // Rejecting has no security wait and asks for no SCA.
      if (reason.length < 10 || reason.length > 500)
        throw new Refusal(422, "Give a reason", { code: "reason_required" });
      Object.assign(review, { outcome: "rejected", reason });
      sendMessage(world, {
        to: promoterOf(world, review.customerId).email,
        subject: `${brand.displayName} rejected your bank details`,
        text: reason,
        link: { label: "Change your bank details", path: "/my-commission/payout-details" },
      });
    }),
  );
}
