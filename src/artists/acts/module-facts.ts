import { minorToDecimal } from "@/kernel/format/minor-units";
import { taskDueState } from "@/workspace/days";
import type { EmTask } from "@/workspace/tasks";
import type { ModuleItem } from "@/workspace/module-items";
import type { ArtistBooking } from "../artists";
import type { PaymentDue } from "../payments-due";

/** What is due today isn't overdue yet. */
const isPast = (dueDate: string | null): boolean => taskDueState({ dueDate, done: false }).state === "overdue";

export const taskCounts = (tasks: readonly Pick<EmTask, "done" | "dueDate">[]) => {
  const open = tasks.filter(({ done }) => !done);
  return { open: open.length, overdue: open.filter(({ dueDate }) => isPast(dueDate)).length };
};

export function readiness(items: readonly Pick<ModuleItem, "status" | "sourceDocumentId">[], documentIds: string[]) {
  const done = items.filter(({ status }) => status === "done").length;
  const sources = new Set(items.map(({ sourceDocumentId }) => sourceDocumentId));
  return {
    total: items.length,
    done,
    percent: items.length ? Math.round((done / items.length) * 100) : 0,
    sourceCount: documentIds.filter((id) => sources.has(id)).length,
  };
}

type Part = "deposit" | "balance";

type Owed = Pick<PaymentDue, "payableId" | "what" | "state" | "outstandingCents" | "totalCents" | "currency">;

/** The two parts of an act's fee. `payments` are the event's payments due, where the viewer may read them. */
export function feeParts(artist: ArtistBooking, payments?: readonly Owed[]) {
  const { depositDueDate, balanceDueDate, performanceFeeCurrency: currency } = artist;
  const invoiced = payments?.find(
    (each) => each.what === "deposit" && each.payableId === artist.id && each.currency === currency,
  );
  const depositAmount = artist.depositAmount || Number(minorToDecimal(invoiced?.totalCents ?? 0, currency));
  // Where no balance was entered, it is the rest of the fee. One that nobody divided has no shares.
  const balanceAmount = artist.balanceAmount || Math.max(artist.performanceFeeAmount - depositAmount, 0);
  const isDivided = !!(depositAmount || artist.balanceAmount);
  const part = (what: Part, amount: number, dueDate: string, payables: string[]) => {
    const own = payments?.filter((each) => payables.includes(each.what) && each.payableId === artist.id) ?? [];
    const isEach = (holds: (payment: Owed) => boolean) => own.length > 0 && own.every(holds);
    return {
      what,
      amount,
      dueDate,
      percent: isDivided ? (amount / (depositAmount + balanceAmount)) * 100 : 0,
      isPaid: amount > 0 && isEach(({ state }) => state === "paid"),
      isOverdue: amount > 0 && isPast(dueDate) && !isEach(({ outstandingCents }) => outstandingCents === 0),
    };
  };
  return [
    part("deposit", depositAmount, depositDueDate, ["deposit"]),
    // What no invoice or amount for the balance covers is owed as "fee".
    part("balance", balanceAmount, balanceDueDate, artist.balanceAmount ? ["balance"] : ["balance", "fee"]),
  ];
}

const given = (text: string | null) => text?.trim() ?? "";

/** What is arranged for the journey; texts where somebody wrote some. */
export function travelFacts(artist: ArtistBooking) {
  const { accommodationId, selfArrangedAccommodation } = artist;
  const custom = given(artist.customAccommodation);
  const stay = selfArrangedAccommodation ? "selfArranged" : accommodationId ? "booked" : custom ? "custom" : "pending";
  return {
    flight: given(artist.flightRequirements),
    ground: given(artist.groundTransportRequirements),
    stay,
    custom,
  } as const;
}
