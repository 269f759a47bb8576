// A promoter's application, as the review screens read it.
import { listOrNone, textOr } from "@/kernel/api/fallback-fields";
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { field, flag, id, moment, number, oneOf, optional, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { formatRegion } from "@/kernel/places/countries";

export const STATUSES = ["applied", "needs_info", "approved", "declined"] as const;
export type Decision = "approve" | "decline" | "request_info";

const SocialLink = record({
  network: oneOf("other", "instagram", "tiktok", "x", "facebook", "youtube"),
  url: text,
  label: text,
});
export type SocialLink = Infer<typeof SocialLink>;

const Screening = record({
  status: oneOf("none", "ready", "queued", "failed"),
  suggestion: oneOf("", "approve", "review", "decline"),
  summary: text,
  reasons: listOrNone(id),
});
export type Screening = Infer<typeof Screening>;

const askedQuestions = field((value) =>
  readList(value).flatMap((entry) => {
    const key = readText(entry) ?? readText(readRecord(entry).key);
    return key ? [{ key, label: readText(readRecord(entry).label) || key }] : [];
  }),
);

const ApplicationInfoRequest = record({
  // Without a message there is no request.
  message: id,
  questions: askedQuestions,
  requestedBy: optional(record({ customerId: optional(id), name: text })),
  requestedAt: moment,
  answeredAt: moment,
});

export const PromoterApplication = record({
  id,
  eventId: optional(id),
  eventName: text,
  status: textOr("applied"),
  version: number,
  decisions: listOrNone(id),
  applicant: record({ customerId: optional(id), name: text, email: text }),
  city: text,
  country: text,
  audienceSize: optional(number),
  expectedSales: optional(number),
  socialProfiles: listOrNone(SocialLink),
  screening: optional(Screening),
  approvedScope: optional(oneOf("event", "brand")),
  currentTeamRole: text,
  appliedAt: moment,
  decidedAt: moment,
  decidedBy: text,
  infoRequest: optional(ApplicationInfoRequest),
  updatedAfterRequest: flag,
  removedFromTeam: flag,
});
export type PromoterApplication = Infer<typeof PromoterApplication>;

const HistoryEntry = record({
  actorKind: oneOf("someone", "applicant", "user", "orin", "support"),
  actorName: text,
  fromStatus: text,
  toStatus: text,
  message: text,
  teamNote: text,
  createdAt: moment,
});
export type HistoryEntry = Infer<typeof HistoryEntry>;

const answer = field((value) => (typeof value === "boolean" ? value : readText(value) || null));

export const PromoterApplicationDetail = record({
  ...PromoterApplication.fields,
  answers: record({ phone: text, experience: text, promotionPlan: text, company: text }),
  customAnswers: listOrNone(record({ key: text, label: text, answer })),
  history: listOrNone(HistoryEntry),
});
export type PromoterApplicationDetail = Infer<typeof PromoterApplicationDetail>;

/** What a list's answer says beside its rows. */
export const ApplicationListFacts = record({
  counts: record({ applied: number, needs_info: number, approved: number, declined: number }),
  canApproveForBrand: flag,
  /** When the list was read. */
  asOf: text,
  /** A decision on every match is being carried out. */
  isDeciding: flag,
});

export const ApplicationDecisionResult = record({
  changed: listOrNone(
    record({ id, status: text, version: number, alreadyOnTeam: flag, commission: optional(record({ result: id })) }),
  ),
  skipped: listOrNone(record({ id, reason: text })),
  undoUntil: moment,
});
export type ApplicationDecisionResult = Infer<typeof ApplicationDecisionResult>;

export const applicantNameOf = ({ applicant }: PromoterApplication): string => applicant.name || applicant.email;

export const locationOf = ({ city, country }: PromoterApplication): string => formatRegion({ city, country });

export const isBeingRead = (application?: PromoterApplication): boolean => application?.screening?.status === "queued";

export function historyEntryKind(entry: Pick<HistoryEntry, "actorKind" | "fromStatus" | "toStatus">) {
  const { actorKind, fromStatus, toStatus } = entry;
  if (actorKind === "support") return "other";
  if (toStatus === "approved" || toStatus === "declined") return toStatus;
  if (toStatus === "needs_info") return "info_requested";
  if (toStatus !== "applied") return "other";
  if (fromStatus === "needs_info") return "info_answered";
  if (fromStatus === "declined" || fromStatus === "approved")
    return actorKind === "applicant" ? "applied_again" : "approval_undone";
  return fromStatus ? "answers_changed" : "applied";
}
