/*
 * Lists the decisions on a trader and the status that each one leads to.
 */
import type { Decision } from "./useTraderActions";

/**
 * The type keeps out unknown decisions but does not notice a forgotten one, whereas the record
 * below must name them all.
 */
export const DECISIONS: Decision["decision"][] = ["approve", "waitlist", "decline"];

/** The trader's status after each. */
export const OUTCOMES: Record<Decision["decision"], string> = {
  approve: "approved",
  waitlist: "waitlisted",
  decline: "declined",
};
