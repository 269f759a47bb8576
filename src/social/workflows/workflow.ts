import { idOrNull, ids, numberOr, onlyTrue, textOr, textOrNull, texts } from "@/kernel/api/fallback-fields";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { dictionary, field, flag, id, list, number, oneOf, parse, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { ACTION_TYPES, isActionType, isTriggerType, TRIGGER_TYPES } from "./flow-vocabulary";
import { PostSales } from "../posts/post-sales";

/** What sets an auto-reply off, and when. */
const TriggerConfig = record({
  words: texts,
  match: oneOf("exact", "contains"),
  mediaScope: oneOf("all", "selected", "event"),
  /** The networks' own ids of the chosen posts. */
  mediaExternalIds: texts,
  oncePerPerson: flag,
  startsAt: textOrNull,
  endsAt: textOrNull,
  endsWithEvent: flag,
  /** The most people to answer in a day; null for no limit. */
  dailyCap: idOrNull,
});
export type WorkflowTriggerConfig = Infer<typeof TriggerConfig>;

/** What the fan gets. Which of the texts are sent depends on the action. */
const ActionConfig = record({
  eventId: number,
  ticketTypeIds: ids,
  messageTemplate: text,
  createShortLink: flag,
  followPrompt: text,
  emailPrompt: text,
  waitingListMessage: text,
  soldOutMessage: text,
  notOnSaleMessage: text,
  closedMessage: text,
  presaleOffer: text,
  handoffMessage: text,
  repostRequest: text,
  requireFollow: flag,
  askRepostPermission: flag,
  publicReplies: texts,
});
export type WorkflowActionConfig = Infer<typeof ActionConfig>;

/** In the order in which the types are offered first; an unknown one counts as the first. */
const Settings = record({
  name: text,
  triggerType: oneOf(...TRIGGER_TYPES),
  triggerConfig: TriggerConfig,
  actionType: oneOf(...ACTION_TYPES),
  actionConfig: ActionConfig,
});

const Sent = record({
  ...Settings.fields,
  id: number,
  brandId: number,
  accountId: number,
  platform: textOr("instagram"),
  status: oneOf("paused", "active"),
  stats: record({ runs: number, dmsSent: number }),
  results: PostSales,
  lastTriggeredAt: textOrNull,
  createdByCustomerId: idOrNull,
  lockVersion: numberOr(1),
  createdAt: text,
  updatedAt: text,
});

/** Answers fans without a person: a trigger sets off an action. */
export const AutoReplyWorkflow = field((value) => {
  const { trigger_type, action_type, trigger_config, action_config } = readRecord(value);
  const named = (type: unknown, usual: string) => (readText(type) ?? "").trim() || usual;
  return {
    ...parse(Sent, value),
    rawTriggerType: named(trigger_type, "comment_keyword"),
    rawActionType: named(action_type, "send_invitation_dm"),
    /** With what this page doesn't know, and a change must leave alone. */
    sentConfigs: { trigger: readRecord(trigger_config), action: readRecord(action_config) },
  };
});
export type AutoReplyWorkflow = Infer<typeof AutoReplyWorkflow>;
export type WorkflowStatus = AutoReplyWorkflow["status"];

/** Of a newer kind, an auto-reply can be shown and switched, but not edited. */
export const isKnownFlow = ({ rawTriggerType, rawActionType }: AutoReplyWorkflow): boolean =>
  isTriggerType(rawTriggerType) && isActionType(rawActionType);

export const workflowsPath = (brandId: string) => `brand/${brandId}/social/workflows`;
export const workflowPath = (brandId: string, workflowId: number) => `${workflowsPath(brandId)}/${workflowId}`;

export const workflowsQuery = (brandId: string) => pagedQuery({ path: workflowsPath(brandId), of: AutoReplyWorkflow });

export const workflowQuery = (brandId: string, workflowId: number) =>
  recordQuery({ path: workflowPath(brandId, workflowId), of: AutoReplyWorkflow });

const SentRun = record({
  /** A text, as changes of an auto-reply go through all cached lists below its path by their numbers. */
  id,
  status: oneOf("matched", "queued", "sending", "sent", "skipped", "failed"),
  errorMessage: textOrNull,
  outcome: textOrNull,
  triggerText: text,
  fanUsername: text,
  createdAt: text,
});

/** One time that an auto-reply went off. */
const WorkflowRun = field((value) => {
  const sent = readRecord(value);
  const said = { trigger_text: sent.trigger_text ?? sent.comment_text };
  return parse(SentRun, { ...sent, ...said, fan_username: sent.fan_username ?? sent.comment_username });
});
export type WorkflowRun = Infer<typeof WorkflowRun>;

export const runsQuery = (brandId: string, workflowId: number) =>
  pagedQuery({ path: `${workflowPath(brandId, workflowId)}/runs`, of: WorkflowRun });

const Template = record({
  ...Settings.fields,
  key: text,
  available: onlyTrue,
  unavailableReason: textOrNull,
  recommended: onlyTrue,
  accountId: idOrNull,
});
/** A ready-made auto-reply for one event. */
export type WorkflowTemplate = Infer<typeof Template>;

export const templatesQuery = (brandId: string, eventId: string, language: string) =>
  recordQuery({
    path: `${workflowsPath(brandId)}/templates`,
    params: { event_id: eventId, language },
    of: record({ templates: list(Template) }),
  });

export const SIGNUP_STATUSES = [
  "awaiting_follow",
  "awaiting_email",
  "ready",
  "invited",
  "purchased",
  "declined",
] as const;

/** A fan whom a presale has collected. */
const PresaleSignup = record({
  id,
  status: text,
  email: textOrNull,
  firstName: textOrNull,
  username: textOrNull,
  profilePictureUrl: textOrNull,
  invitedAt: textOrNull,
  createdAt: text,
  updatedAt: text,
});
export type PresaleSignup = Infer<typeof PresaleSignup>;

export const signupsQuery = (brandId: string, workflowId: number) =>
  pagedQuery({ path: `${workflowPath(brandId, workflowId)}/signups`, of: PresaleSignup });

/** How many of the presale's fans stand at each status, beside any page of them. */
export const readSignupCounts = (meta: Record<string, unknown> = {}) => parse(dictionary(number), meta.summary);
