import { isObject, readList, readText } from "@/kernel/api/loose-values";
import type { HubRef } from "@/artists/hub-ref";
import type { BadgeVariant } from "@/kit/badges/Badge";
import { isValidEmail, withoutNames } from "@/kit/values/email-address";
import type { TodayProposal } from "../proposals";

export const IMPACT_LOOKS: Record<TodayProposal["impact"], BadgeVariant> = {
  high: "danger",
  medium: "pending",
  low: "silver",
};

/** "send_email", "reply_email" and the like. */
export const sendsEmail = ({ action }: TodayProposal): boolean => action.endsWith("_email");
export const createsTasks = ({ action }: TodayProposal): boolean => action === "create_tasks";

export const hasFailed = ({ status }: TodayProposal): boolean => status === "failed";
/** Nobody knows whether its email has gone out. */
export const isUncertain = (proposal: TodayProposal): boolean =>
  hasFailed(proposal) && proposal.errorCode === "send_uncertain";

/** What whoever is editing a proposal has to know of it: the key of a text in `errors`. */
export function noticeOf(proposal: TodayProposal): "already_decided" | "send_uncertain" | undefined {
  if (!hasFailed(proposal) && proposal.status !== "proposed") return "already_decided";
  return isUncertain(proposal) ? "send_uncertain" : undefined;
}

export const textsOf = (value: unknown): string[] => readList(value).flatMap((each) => readText(each) || []);

/** The proposed tasks, each as the server wrote it. */
export const tasksOf = ({ payload }: TodayProposal): Record<string, unknown>[] =>
  readList(payload.tasks).filter(isObject);

const HUB_KINDS: Record<string, "performer" | "stage" | undefined> = {
  talent_booking: "performer",
  performer: "performer",
  artist: "performer",
  stage: "stage",
};

export function hubOf({ entityKind, entityId }: TodayProposal["evidence"][number]): HubRef | undefined {
  const kind = HUB_KINDS[entityKind ?? ""];
  return kind && entityId ? { kind, id: entityId } : undefined;
}

/** The morning on which a proposal comes back, on the user's own clock. */
export function snoozeUntil(when: "tomorrow" | "next_week", now = new Date()): string {
  const days = when === "tomorrow" ? 1 : 7;
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 7).toISOString();
}

export const readAddresses = (typed: string): string[] =>
  withoutNames(typed)
    .split(/[,;]/)
    .map((address) => address.trim())
    .filter(Boolean);

interface EmailDraft {
  to: string;
  cc: string;
  subject: string;
  message: string;
}

/** The first thing that keeps an email from being sent: a text of `edit.email`, with its values. */
export function emailProblem({
  to,
  cc,
  subject,
  message,
}: EmailDraft): [key: string, values?: Record<string, string>] | undefined {
  const recipients = readAddresses(to);
  const address = [...recipients, ...readAddresses(cc)].find((each) => !isValidEmail(each));
  if (!recipients.length) return ["needRecipient"];
  if (address) return ["badAddress", { address }];
  if (!subject.trim()) return ["needSubject"];
  return message.trim() ? undefined : ["needMessage"];
}
