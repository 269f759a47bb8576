import { readDate } from "@/kernel/format/dates";
import type { Contract } from "../contracts";

const DAY = 24 * 60 * 60 * 1000;
const PATIENCE = 3 * DAY;

type Stage = Pick<Contract, "sentAt" | "remindedAt"> & { status: string };

/** What the organiser does next, if it is their turn; somebody who was just asked to sign is left in peace. */
export function nextStepOf({ status, sentAt, remindedAt }: Stage, now = Date.now()): string | undefined {
  if (status !== "sent") return { draft: "send", counterparty_signed: "countersign", declined: "revise" }[status];
  const asked = readDate(remindedAt || sentAt, "UTC");
  return asked && now - asked.getTime() > PATIENCE ? "remind" : undefined;
}

/** One that is cancelled later is still what both had agreed. */
export const isSignedByBoth = ({ status, signatures }: Pick<Contract, "status" | "signatures">): boolean =>
  status === "fully_signed" ||
  (status === "voided" && new Set(signatures.map(({ party }) => party === "counterparty")).size === 2);

/** The states that each filter of the list keeps. */
export const CONTRACT_FILTERS: Record<string, string[]> = {
  to_do: ["draft", "counterparty_signed", "declined"],
  waiting: ["sent"],
  signed: ["fully_signed"],
};

/** The details that a draft still asks for, in double braces. */
export const missingDetails = (clauses: { body: string }[] = []): string[] => [
  ...new Set(clauses.flatMap(({ body }) => [...body.matchAll(/{{(\w+)}}/g)].map(([, name = ""]) => name))),
];
