import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";

const Offer = record({
  id,
  quantity: number,
  /** For one. */
  unitCents: optional(number),
  /** "pending", "accepted" or "declined". */
  status: text,
  /** Why it was declined. */
  answerNote: optional(text),
});

/** Something that the event wants to hire or buy. */
const SupplyLine = record({
  id,
  list: text,
  name: text,
  notes: optional(text),
  quantity: number,
  period: optional(record({ startsOn: text, endsOn: text, days: number })),
  /** How many the supplier will bring, once it has said so. */
  promised: optional(number),
  needsAnswer: trueUnlessDenied,
  /** The supplier has confirmed, and can still say that it brings something else. */
  canChange: flag,
  /** What the supplier last offered instead. */
  reply: optional(Offer),
});
export type SupplyLine = Infer<typeof SupplyLine>;

export const SuppliesData = record({
  currency: text,
  eventName: text,
  suppliers: list(
    record({
      id,
      /** The keys of the lists that it was sent. */
      lists: list(text),
      lines: list(SupplyLine),
      quotes: list(record({ id, list: text, filename: text })),
    }),
  ),
});
export type SuppliesData = Infer<typeof SuppliesData>;
