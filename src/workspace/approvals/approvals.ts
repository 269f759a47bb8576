/*
 * Describes the data behind the approvals screens and where each part is read from. Each shape is
 * written once as a record, and the exported types are inferred from it. Requests and rules are
 * collections, while the conditions, the summary and the approvers' links are queries on paths
 * below the event. CONDITIONS links a rule's fields to their labels and choices, and
 * conditionOptions reads the choices through it.
 */
import { queryOptions } from "@tanstack/react-query";
import { getI18n } from "react-i18next";
import { id, list, number, optional, record, text, flag, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { capitalised } from "@/kit/values/capitalised";
import { comma } from "@/kit/values/sentences";
import { ApprovalFact } from "../approval-facts";
import { collection } from "../collection";

/** Something of the event, such as a pass, that waits until those whom the event's rules name have agreed. */
const Approval = record({
  id,
  version: number,
  /** "pending", then "approved", "declined" or "withdrawn". */
  status: text,
  subjectKind: text,
  subject: record({ name: text, detail: text }),
  facts: list(ApprovalFact),
  urgent: flag,
  urgentReason: text,
  /** From 1. */
  step: number,
  steps: number,
  stepLabel: text,
  /** Who is asked in each step. */
  plan: list(record({ label: text, names: list(text) })),
  waitingFor: list(text),
  requestedBy: text,
  requestedAt: text,
  stepStartedAt: text,
  /** The user is who is asked now, or may decide in that person's place. */
  canDecide: flag,
  canOverride: flag,
  decisions: list(
    record({ decision: text, by: record({ name: text }), insteadOf: list(text), reason: text, at: text }),
  ),
});
export type Approval = Infer<typeof Approval>;

export const approvals = collection({
  path: "approvals",
  kind: "approval",
  isAlwaysLive: true,
  of: Approval,
  label: "eventApprovals:details.title",
  errors: "eventApprovals",
  nameOf: ({ subject }) => subject.name,
});

/**
 * The name is stored next to the id, so a rule can still name somebody whom the team list no
 * longer holds.
 */
const Approver = record({ customerId: text, name: text });
export type Approver = Infer<typeof Approver>;

const ApprovalRule = record({
  id,
  version: number,
  /** The first rule that matches decides. */
  place: number,
  organisationKinds: list(text),
  organisationIds: list(text),
  passGroupIds: list(text),
  credentialIds: list(text),
  /** They are asked in turn. Of those in one step, any decides. */
  steps: list(record({ label: text, approvers: list(Approver) })),
});
export type ApprovalRule = Infer<typeof ApprovalRule>;

export const approvalRules = collection({
  path: "approval-rules",
  kind: "approval_rule",
  isAlwaysLive: true,
  of: ApprovalRule,
  // Ids are text on this side and numbers in the body, while organisation kinds are words and go
  // out unchanged. A label of nothing but spaces is sent as null. `place` is left out, as the
  // order is saved through a path of its own.
  toBody: ({ organisationKinds, organisationIds, passGroupIds, credentialIds, steps }) => ({
    organisation_kinds: organisationKinds,
    organisation_ids: organisationIds.map(Number),
    pass_group_ids: passGroupIds.map(Number),
    credential_ids: credentialIds.map(Number),
    steps: steps.map(({ label, approvers }) => ({
      label: label.trim() || null,
      approvers: approvers.map(({ customerId, name }) => ({ customer_id: Number(customerId), name })),
    })),
  }),
  // A new rule comes last.
  shownOnly: ["place"],
  label: "eventApprovals:rules.one",
  errors: "eventApprovals",
  nameOf: ({ steps }) => steps.map(({ label }) => label).join(comma()),
});

const Named = record({ id, name: text });

/**
 * Kinds arrive as plain text and the others with id and name, which is why CONDITIONS has to bring
 * the kinds into the same shape.
 */
const ConditionData = record({
  organisationKinds: list(text),
  organisations: list(Named),
  passGroups: list(Named),
  passTypes: list(Named),
});
type ConditionData = Infer<typeof ConditionData>;

/**
 * The choices are made of pass types, pass groups and organisations, so `follows` lists these
 * three kinds.
 */
export const conditionsQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: `event/${eventId}/approval-rules/conditions`, of: ConditionData }),
    meta: { follows: ["pass_type", "pass_group", "organisation"] },
  });

/** What a rule can ask of a pass, by the rule's field: the label's text, and the choices. */
export const CONDITIONS = {
  organisationKinds: {
    label: "pass.kind",
    // A kind serves as its own id. Its name is looked up on each call and not when the module
    // loads, so it is in the language of that moment. A kind without a translation is shown
    // capitalised.
    choices: (data) =>
      data.organisationKinds.map((kind) => ({
        id: kind,
        name: getI18n().t(`eventOrganisations:kinds.${kind}`, { defaultValue: capitalised(kind) }),
      })),
  },
  organisationIds: { label: "pass.organisation", choices: (data) => data.organisations },
  passGroupIds: { label: "pass.group", choices: (data) => data.passGroups },
  credentialIds: { label: "pass.type", choices: (data) => data.passTypes },
} satisfies Partial<
  Record<keyof ApprovalRule, { label: string; choices: (data: ConditionData) => Infer<typeof Named>[] }>
>;
export type Condition = keyof typeof CONDITIONS;
/**
 * Keeps the order in which CONDITIONS is written, which is also the order in which RulesView words
 * a rule. The cast is needed because Object.keys is typed as plain strings.
 */
export const conditions = Object.keys(CONDITIONS) as Condition[];

/**
 * Gives an empty list until the data is there, so callers need no check of their own. A choice
 * with the id "4" and the name "Press" becomes the value "4" with the label "Press".
 */
export const conditionOptions = (condition: Condition, data: ConditionData | undefined) =>
  (data ? CONDITIONS[condition].choices(data) : []).map(({ id: value, name: label }) => ({ value, label }));

const ApprovalsSummary = record({ waitingForYou: number, waitingLongForYou: number });

/**
 * Follows approvals, as a decision on a request can change both counts.
 */
export const approvalsSummaryQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: `event/${eventId}/approvals/summary`, of: ApprovalsSummary }),
    meta: { follows: ["approval"] },
  });

const ApproverLinkStatus = record({
  customerId: text,
  lastSentAt: optional(text),
  /** How many of their links still work. */
  active: number,
  expiresAt: optional(text),
  lastOpenedAt: optional(text),
});

export const approverLinksPath = (eventId: string): string => `event/${eventId}/approver-links`;

export const approverLinksQuery = (eventId: string) =>
  listQuery({ path: approverLinksPath(eventId), of: ApproverLinkStatus });
