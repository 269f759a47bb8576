/*
 * Builds the requests that issue cards, one at a time or in bulk, and reads a bulk answer back.
 * Values grow in steps: the shared ones feed the defaults of a single card, and these feed the
 * request. A bulk issue runs each row through the same builder, so both ways send the same fields.
 * Rows and results are matched by their index, so the order of the rows must stay as it was sent.
 */
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { cutText } from "@/kit/values/cut-text";
import { MAX_CARD_NAME } from "./card";
import { controlsToApi, freshControls, type CardPreset } from "./controls/card-controls";
import { isBusinessOrDelegateCardholder, type Cardholder } from "./holders/cardholder";

/**
 * What all cards of a bulk issue have in common. Controls are made anew on each call, in the
 * currency given.
 */
export const sharedCardValues = (requester: string, currency = "USD") => ({
  created_by: requester,
  linked_event: "",
  /** When that event ends. */
  linked_event_end: "",
  preset: "custom" as CardPreset,
  controls: freshControls(currency),
});
export type SharedCardValues = ReturnType<typeof sharedCardValues>;

/**
 * activate_on_issue starts as true, but the request carries it for PHYSICAL cards only.
 */
export const createCardValues = (shared: SharedCardValues) => ({
  ...shared,
  cardholder_id: "",
  nick_name: "",
  note: "",
  purpose: "",
  brand: "VISA",
  form_factor: "VIRTUAL",
  is_personalized: true,
  activate_on_issue: true,
  program_type: "CREDIT",
  program_sub_type: "GOOD_FUNDS_CREDIT",
  program_purpose: "COMMERCIAL",
});
export type CreateCardValues = ReturnType<typeof createCardValues>;

/**
 * Steps in where the sub type was left blank. A program type that isn't listed then goes without
 * one.
 */
export const DEFAULT_SUB_TYPES: Record<string, string> = { CREDIT: "GOOD_FUNDS_CREDIT" };

/** What is undefined isn't sent. */
export const buildCardCreateRequest = (values: CreateCardValues) => ({
  cardholder_id: values.cardholder_id,
  form_factor: values.form_factor,
  created_by: values.created_by.trim(),
  is_personalized: values.is_personalized,
  authorization_controls: controlsToApi(values.controls),
  program: {
    type: values.program_type,
    sub_type: values.program_sub_type || DEFAULT_SUB_TYPES[values.program_type],
    purpose: values.program_purpose,
  },
  brand: values.brand || undefined,
  activate_on_issue: values.form_factor === "PHYSICAL" ? values.activate_on_issue : undefined,
  nick_name: values.nick_name.trim() || undefined,
  note: values.note.trim() || undefined,
  purpose: values.purpose || undefined,
  event_id: values.linked_event || undefined,
});

/**
 * The row's own values come after the shared defaults and so replace them. A name is trimmed
 * before it is cut, so leading spaces don't use up its length.
 */
export const buildBulkCardRequests = (rows: { cardholder: Cardholder; name: string }[], shared: SharedCardValues) =>
  rows.map(({ cardholder, name }) => ({
    ...buildCardCreateRequest({
      ...createCardValues(shared),
      cardholder_id: cardholder.cardholderId,
      nick_name: cutText(name.trim(), MAX_CARD_NAME),
      is_personalized: !isBusinessOrDelegateCardholder(cardholder.type),
    }),
    preset: shared.preset,
  }));
export type BulkCardEntry = ReturnType<typeof buildBulkCardRequests>[number];

export interface BulkCardOutcome {
  /**
   * "unconfirmed" is kept apart from "failed" because such a card may have been issued after all.
   */
  outcome: "waiting" | "issued" | "unconfirmed" | "failed";
  messageKey: string;
  cardId: string | null;
}

const BULK_ERRORS = new Map<unknown, string>([
  ["CARD_ISSUE_UNCONFIRMED", "unconfirmed"],
  ["CARDHOLDER_NOT_READY", "notReady"],
  ["CARDHOLDER_NOT_FOUND", "noCardholder"],
  ["EVENT_NOT_FOUND", "noEvent"],
]);

/**
 * Gives one outcome per requested card, in the order of the request, even where the answer is
 * short or out of order.
 */
export const bulkIssueOutcomes = (count: number, items: unknown): BulkCardOutcome[] =>
  Array.from({ length: count }, (_, index) => {
    // Goes by the item's own index, not by its place in the list. With no match both fields are
    // missing and the card is "waiting".
    const { card, error } = readRecord(readList(items).find((item) => readRecord(item).index === index));
    // Looked at before the card, so an item that has both counts as failed.
    if (error) {
      const outcome = error === "CARD_ISSUE_UNCONFIRMED" ? "unconfirmed" : "failed";
      return { outcome, messageKey: `bulk.results.${BULK_ERRORS.get(error) ?? "failed"}`, cardId: null };
    }
    const outcome = card ? "issued" : "waiting";
    return { outcome, messageKey: `bulk.results.${outcome}`, cardId: readText(readRecord(card).card_id) ?? null };
  });
