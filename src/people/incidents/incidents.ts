import { flag, id, list, number, oneOf, optional, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { field } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { fromFieldTime, toFieldTime } from "@/kernel/format/dates";
import type { BadgeVariant } from "@/kit/badges/Badge";
import { collection } from "@/workspace/collection";
import { pathOf } from "@/workspace/collection-rows";

const TimelineEntry = record({
  kind: text,
  toStatus: optional(text),
  /** Of an alert. */
  changes: record({ recipientCount: number }),
  note: optional(text),
  actorKind: text,
  actorName: optional(text),
  createdAt: text,
});
export type TimelineEntry = Infer<typeof TimelineEntry>;

const Incident = record({
  id,
  summary: text,
  location: text,
  /** A known type, or a word of the organiser's own. */
  category: text,
  severity: oneOf("low", "medium", "high", "critical"),
  /** On the viewer's clock, as a date field has it. */
  occurredAt: field((value) => toFieldTime(typeof value === "string" ? value : "")),
  reportedAt: text,
  assignedToName: text,
  isSensitive: flag,
  status: oneOf("reported", "responding", "resolved", "closed"),
  timeline: list(TimelineEntry),
  version: number,
  // Sent only to those who may see them. Whoever doesn't get them can't erase them either.
  ...whereSent({ peopleInvolved: text }),
});
export type Incident = Infer<typeof Incident>;
type IncidentStatus = Incident["status"];

const orNull = (typed: string) => typed.trim() || null;

export const incidents = collection({
  path: "incidents",
  kind: "incident",
  readEvery: 30_000,
  isAlwaysLive: true,
  pageSize: 100,
  of: Incident,
  toBody: (incident) => ({
    summary: incident.summary.trim(),
    location: orNull(incident.location),
    category: orNull(incident.category),
    severity: incident.severity,
    occurred_at: fromFieldTime(incident.occurredAt),
    assigned_to_name: orNull(incident.assignedToName),
    sensitive: incident.isSensitive,
    status: incident.status,
    ...(incident.peopleInvolved !== undefined && { people_involved: orNull(incident.peopleInvolved) }),
  }),
  label: "eventManagement:records.incident",
  errors: "eventStaffing",
  nameOf: ({ summary }) => summary,
});

const OpenIncident = record({
  id,
  summary: text,
  location: text,
  occurredAt: text,
  reportedAt: text,
  assignedToName: text,
  status: text,
});

/** The newest of those that need handling. */
export const openIncidentsQuery = (eventId: string) => ({
  ...listQuery({
    path: pathOf(incidents, eventId),
    params: { status: "active", per_page: 20 },
    of: OpenIncident,
  }),
  refetchInterval: incidents.readEvery,
  meta: { follows: [incidents.kind] },
});

export const isOpen = ({ status }: Pick<Incident, "status">): boolean => status !== "resolved" && status !== "closed";

/** What can be done about an incident in each state, by the state that it leads to. */
export const INCIDENT_STEPS: Record<IncidentStatus, IncidentStatus[]> = {
  reported: ["responding", "resolved"],
  responding: ["resolved", "reported"],
  resolved: ["closed", "responding"],
  closed: ["responding"],
};

export const SEVERITIES = ["low", "medium", "high", "critical"] as const;
export const SEVERITY_LOOKS: Record<Incident["severity"], BadgeVariant> = {
  low: "silver",
  medium: "pending",
  high: "danger",
  critical: "danger",
};
