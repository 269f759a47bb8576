/*
 * Reads the kit that is out on loan at an event and sends the changes staff make to it. A loan
 * from the API passes through `KitLoan`, which settles how many things are still out; the helpers
 * and the toast for returning many count from that one figure. `useKitActions` builds its writes
 * on a shared pair of refresh paths and failure text. Writes on a single loan send the version the
 * caller holds as `expected_version`, while returning many sends ids alone.
 */
import { apiClient } from "@/kernel/api/api-client";
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { readPage } from "@/kernel/api/page";
import { field, id, number, optional, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { sum } from "@/kit/charts/figures";
import { collection, toServerBody } from "@/workspace/collection";
import { equipmentKeys } from "../equipment";
import { kitItems, type KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";

/**
 * A loan as the API lists it. `KitLoan` below uses up the quantities and `returnedAt`, so they
 * don't reach the rest of the app.
 */
const ListedLoan = record({
  id,
  itemId: id,
  itemName: text,
  itemTag: optional(text),
  itemCondition: textOr("good"),
  /** What isn't back yet. */
  stillOut: optional(number),
  quantity: numberOr(1),
  returnedQuantity: number,
  returnedAt: optional(text),
  holderName: text,
  outAt: text,
  dueBackAt: optional(text),
  lostAt: optional(text),
  version: number,
});
/**
 * The server's own `stillOut` wins, zero included, because `??` falls through only on null or
 * undefined. Without it, a loan with a `returnedAt` has 0 out, and another has the difference: a
 * quantity of 5 with 2 returned gives 3.
 */
const KitLoan = field((value) => {
  const { quantity, returnedQuantity, returnedAt, ...loan } = parse(ListedLoan, value);
  return { ...loan, stillOut: loan.stillOut ?? (returnedAt ? 0 : quantity - returnedQuantity) };
});
/**
 * Taken from the reader's result and not from `ListedLoan`, so `stillOut` is a number here, with
 * no missing case to handle.
 */
export type KitLoan = Infer<typeof KitLoan>;

/** Kit that somebody has. */
export const kitLoans = collection({
  path: "kit/loans",
  kind: "kit_loan",
  isAlwaysLive: true,
  of: KitLoan,
  label: "eventManagement:records.kitItem",
  errors: "eventKit",
  nameOf: ({ itemName, holderName }) => `${itemName} · ${holderName}`,
});

/** The thing's name with its tag. */
export const loanedThing = ({ itemName, itemTag }: Pick<KitLoan, "itemName" | "itemTag">): string =>
  [itemName, itemTag].filter(Boolean).join(" ");

/** A lost thing of which there is only one stays on the list, as not in use. */
export const isOutstanding = ({ stillOut, lostAt, itemCondition }: KitLoan): boolean =>
  stillOut > 0 && !(lostAt && itemCondition === "not_in_use");

/** How many things several loans have out. */
export const stillOutOf = (loans: KitLoan[]): number => sum(loans.map(({ stillOut }) => stillOut));

const KitMovement = record({
  id,
  kind: text,
  quantity: number,
  holderName: text,
  condition: optional(text),
  note: optional(text),
  byName: optional(text),
  createdAt: text,
});

/**
 * The path holds both ids, so each item of an event has a history of its own. `follows` names the
 * kind of the item, not that of its loans.
 */
export const kitHistoryQuery = (eventId: string, itemId: string) => ({
  ...listQuery({ path: `event/${eventId}/kit/${itemId}/history`, of: KitMovement }),
  meta: { follows: ["kit_item"] },
});

/** Who takes kit: a person who was found, or a name that was typed. */
export interface KitHolder {
  kind: string;
  /**
   * Missing for a typed name, so code that reads a holder can count on `kind` and `name` alone.
   */
  id?: number;
  name: string;
}

const PersonHit = record({ personKind: text, personId: number, name: text, role: optional(text) });

/**
 * The search goes out as it was typed, without trimming or a least length. Just the rows are
 * handed on; whatever else `readPage` tells about the page is dropped.
 */
export async function searchPeople(eventId: string, search: string): Promise<Infer<typeof PersonHit>[]> {
  const answer = await apiClient.get(`event/${eventId}/kit/people`, { params: { search } });
  return readPage(PersonHit, answer.data).rows;
}

interface KitBatch {
  name: string;
  count: number;
  firstNumber: number;
  /** Stands before each number. */
  tagPrefix: string;
  ownership: string;
  departmentId: string | null;
  notes: string | null;
}

interface HandOut {
  item: KitItem;
  quantity: number;
  holder: KitHolder;
  /** As the API writes a moment. */
  dueBackAt: string | null;
}

interface LoanNote {
  loan: KitLoan;
  note: string;
}

/** What happens to kit on site. Single items are added and changed as `kitItems`. */
export function useKitActions(eventId: string) {
  const { t, errorMessage } = useLostPropertyLabels();
  // These keys are request paths as well as what is refreshed: the address of each write in this
  // hook starts with `kit`.
  const { kit, equipment } = equipmentKeys(eventId);
  const shared = { refreshes: { path: [kit, equipment] }, failure: errorMessage };
  // Makes the part that `markLost` and `writeOff` have in common; they differ in the end of the
  // address and in the toast. A note of nothing but blanks trims to an empty text and is sent as
  // null.
  const noteOn = (action: string) => ({
    ...shared,
    write: ({ loan, note }: LoanNote, attempt: Attempt) =>
      apiClient.post(
        `${kit}/loans/${loan.id}/${action}`,
        { note: note.trim() || null, expected_version: loan.version },
        attempt,
      ),
  });

  return {
    addBulk: useWrite({
      ...shared,
      write: (batch: KitBatch, attempt) => apiClient.post(`${kit}/bulk`, toServerBody(batch), attempt),
      success: (_, { count }) => t("toasts.added", { count }),
    }),
    restore: useWrite({
      ...shared,
      // The `undefined` holds the place of the body, so that `attempt` stays the third argument.
      write: (item: KitItem, attempt) => apiClient.post(`${kit}/${item.id}/restore`, undefined, attempt),
    }),
    checkOut: useWrite({
      ...shared,
      write: ({ item, quantity, holder, dueBackAt }: HandOut, attempt) =>
        apiClient.post(
          `${kit}/check-out`,
          { item_id: Number(item.id), quantity, holder, due_back_at: dueBackAt },
          attempt,
        ),
      success: (_, { item, holder }) => t("toasts.handedOut", { item: kitItems.nameOf(item), name: holder.name }),
    }),
    returnLoan: useWrite({
      ...shared,
      // `quantity` may be part of what the loan has out. The version is that of the loan as the
      // caller has it, so it must come from the row the user acted on.
      write: ({ loan, input }: { loan: KitLoan; input: { quantity: number; condition: string } }, attempt) =>
        apiClient.post(`${kit}/loans/${loan.id}/return`, { ...input, expected_version: loan.version }, attempt),
      success: (_, { loan }) => t("toasts.takenBack", { item: loanedThing(loan) }),
    }),
    returnMany: useWrite({
      ...shared,
      write: ({ loans, condition }: { loans: KitLoan[]; condition: string }, attempt) =>
        apiClient.post(`${kit}/loans/return-many`, { loan_ids: loans.map(({ id }) => Number(id)), condition }, attempt),
      // Counts things, not loans: two loans with 3 and 1 out give 4. The figure comes from the
      // loans as they were passed in, since the server's answer isn't looked at.
      success: (_, { loans }) => t("toasts.takenBackMany", { count: stillOutOf(loans) }),
    }),
    markLost: useWrite({ ...noteOn("lost"), success: t("toasts.lost") }),
    writeOff: useWrite({ ...noteOn("write-off"), success: t("toasts.writtenOff") }),
    /** Drafts emails to those who still have kit. */
    askOrin: useWrite({
      failure: errorMessage,
      // Leaves out `shared`, so it names no paths to refresh. Its answer is read, because the
      // toast depends on the number in it.
      write: async (_: void, attempt) =>
        readAnswer(record({ drafted: number }), await apiClient.post(`${kit}/ask-orin`, undefined, attempt)),
      // A count of 0 picks the text for nobody; 3 picks the one for drafts and fills in the 3.
      success: ({ drafted }) => t(drafted ? "toasts.orinDrafted" : "toasts.orinNobody", { count: drafted }),
    }),
  };
}
