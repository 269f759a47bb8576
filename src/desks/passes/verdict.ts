/*
 * Turns a pass card into the one verdict the desk shows: a tone, two text keys and the values for
 * their placeholders. Blockers fall into those that stop a hand-over and those that can be passed
 * after a check, and `handOutVerdict` ranks both against an earlier hand-over.
 */
import type { DeskPassCard } from "../transport/desk-transport";

export interface DeskVerdict {
  tone: "success" | "warning" | "error" | "info";
  /** Below `eventDesk`, as is the message. */
  titleKey: string;
  messageKey: string;
  values: Record<string, string | number>;
}

const STOPS = ["awaiting_approval", "not_issued", "revoked", "declined"];

/** No reason gets a pass past these; all others only ask the desk to look first. */
export const stopsHandOver = ({ code }: DeskPassCard["blockers"][number]): boolean => STOPS.includes(code);

export const itemsToCheck = ({ blockers }: DeskPassCard) => blockers.filter((blocker) => !stopsHandOver(blocker));

export function handOutVerdict(card: DeskPassCard): DeskVerdict {
  const { personName: name, blockers, handedOver } = card;
  const stops = blockers.filter(stopsHandOver);
  const verdict = (tone: DeskVerdict["tone"], key: string, message = `${key}Body`, more = {}): DeskVerdict => ({
    tone,
    titleKey: `scan.${key}`,
    messageKey: `scan.${message}`,
    values: { name, ...more },
  });
  // The order ranks the verdicts: a revoked pass that was already handed over reads as not issued,
  // since stops come before `handedOver`.
  if (stops.some(({ code }) => code === "awaiting_approval")) return verdict("error", "awaitingApproval");
  if (stops.length) return verdict("error", "notIssued");
  if (handedOver) {
    const message = handedOver.toHolder ? "alreadyHandedOverHolder" : "alreadyHandedOverCollector";
    return verdict("info", "alreadyHandedOver", message, { collector: handedOver.toName });
  }
  // No stops are left at this point, so a single remaining blocker turns "ready" into "check".
  return itemsToCheck(card).length ? verdict("warning", "check") : verdict("success", "ready");
}

/** Somebody without food needs has said so too. */
export const hasSaidNeeds = ({ dietary }: DeskPassCard): boolean =>
  dietary.answered ?? (dietary.needs.length > 0 || !!dietary.note);
