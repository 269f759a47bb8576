/*
 * Pairs the path segment of each banking page with an icon and an English title, and derives the
 * type of those segments.
 */
import type { IconName } from "@/kit/icons/Icon";

/** The pages below `/brand/:id/banking/` that an active account opens, in the menu's order. */
export const BANKING_SECTIONS = {
  "action-center": ["tick-circle", "Action centre"],
  activity: ["arrows-cycle", "Activity"],
  "global-accounts": ["geographics", "Accounts"],
  events: ["events", "Events"],
  transfers: ["money-send", "Transfers"],
  "payment-batches": ["orders", "Payment Batches"],
  "recurring-payments": ["resend", "Recurring Payments"],
  beneficiaries: ["people", "Recipients"],
  cards: ["payments", "Cards"],
  cardholders: ["team", "Cardholders"],
  transactions: ["basket", "Card activity"],
  "payment-links": ["link", "Get paid"],
  invoices: ["receipt", "Invoices"],
  statements: ["document-copy", "Statements"],
} satisfies Record<string, [icon: IconName, title: string]>;

/**
 * Taken from the table's keys, so a page added there joins this union by itself. `satisfies`
 * checks the table without widening its keys to string.
 */
export type BankingSection = keyof typeof BANKING_SECTIONS;
