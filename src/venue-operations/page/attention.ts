import { id, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { VenueHold } from "../work/records";
import { venuePath } from "../work/venue-work";

/** Something in the brand's venue work that waits for a decision. */
export const AttentionItem = record({
  /** "challenge_lapsed", "hold_expiring", "behind_confirmed", "offer_expiring", "no_reply" or "no_settlement". */
  kind: text,
  hold: optional(VenueHold),
  confirmedFor: text,
  offerId: optional(id),
  performerName: text,
  /** When the offer closes or was sent, or the show ended. */
  date: moment,
  eventId: optional(id),
  eventName: text,
});
export type AttentionItem = Infer<typeof AttentionItem>;

export const attentionQuery = (brandId: string) =>
  listQuery({ path: `${venuePath(brandId)}/attention`, of: AttentionItem });
