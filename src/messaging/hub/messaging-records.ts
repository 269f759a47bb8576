/*
 * Describes the records that the messaging hub reads from the server and derives the one step that
 * belongs to a campaign's state. Each schema shares its name with the type inferred from it, so a
 * shape is written down once and a changed field reaches both. The small readers at the top are
 * reused by the larger records, and `content` gives campaigns, suggestions, automations and
 * templates the same message texts. Schemas are constants that are built as the module loads, so
 * one that is nested in another has to stand above it.
 */
import { numberOr, textOr, texts, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { isObject, readList, readText } from "@/kernel/api/loose-values";
import { field, flag, id, list, moment, number, oneOf, optional, parse } from "@/kernel/api/record";
import { record, text, type Infer, type Schema } from "@/kernel/api/record";
import type { EmailDesignDocument } from "../design-document";

/**
 * An entry without a usable text becomes an empty list, which flatMap drops. If the entries read
 * as "a", "" and "b", the result is ["a", "b"], so no empty id reaches a write.
 */
const ids = field((value) => readList(value).flatMap((each) => readText(each) || []));
const version = numberOr(1);
/**
 * Parses only a real object and gives null for anything else, so a nested record that is absent
 * isn't mistaken for one with empty fields. Readers have to allow for the null, as
 * `template.updatedBy?.name` does.
 */
const object = <Value>(of: Schema<Value>) => field((value) => (isObject(value) ? parse(of, value) : null));

export const channel = oneOf("email", "sms");
export type Channel = Infer<typeof channel>;
/** "service" is information about an event, which needs no consent. */
export const purpose = oneOf("marketing", "service");
export type Purpose = Infer<typeof purpose>;
/** Carried as it is: the editor repairs a document when it opens one. */
const designDocument = field((value) =>
  isObject(value) && Array.isArray(value.blocks) ? (value as unknown as EmailDesignDocument) : null,
);

/**
 * Both id lists and the emails are fields whatever the type is, and `writeAudience` later sends
 * only the list that the type uses. The type is plain text, so it isn't limited to the types which
 * that function tells apart.
 */
export const CampaignAudience = record({ type: text, ticketTypeIds: ids, addOnIds: ids, emails: texts });
export type CampaignAudience = Infer<typeof CampaignAudience>;

const MessagingEventRef = record({ id, name: text, timezone: optional(text) });
const actor = object(record({ name: text }));

/** What a message says. A missing text is "", as in a form. */
const content = { subject: text, preheader: text, body: text, smsBody: text };

/**
 * The status is text and not a closed choice, so a state that is missing from `OWN_STEPS` can
 * occur here, and `ownStepOf` then gives no step for it.
 */
export const MessagingCampaign = record({
  id,
  brandId: text,
  eventId: text,
  event: optional(MessagingEventRef),
  channel,
  purpose,
  name: text,
  status: textOr("draft"),
  ...content,
  designDocument,
  designId: text,
  design: object(record({ id: text, name: text })),
  audience: CampaignAudience,
  audienceLabel: text,
  scheduledAt: moment,
  sentAt: moment,
  failureReason: text,
  origin: oneOf("manual", "automation", "classic"),
  automationId: text,
  suggestionId: text,
  recipientsCount: optional(number),
  stats: object(
    record({ recipients: number, delivered: number, opened: optional(number), openRate: optional(number) }),
  ),
  createdBy: actor,
  updatedBy: actor,
  approvedBy: actor,
  createdAt: moment,
  updatedAt: moment,
  version,
  allowedActions: texts,
  /** "event_messaging" where the event's previous page manages it. */
  manageUrlHint: text,
});
export type MessagingCampaign = Infer<typeof MessagingCampaign>;

/**
 * A state that isn't listed, such as "sent", has no step of its own. `as const` keeps the three
 * words as literal types, so callers of `ownStepOf` get these words and not just any string.
 */
const OWN_STEPS = { draft: "update", scheduled: "cancel", failed: "reopen" } as const;
/**
 * A word outside this list counts as the state's own step. A new server action with another
 * meaning therefore has to be added here: an unlisted "archive" on a draft would make `ownStepOf`
 * answer "update".
 */
const KNOWN_ACTIONS = ["update", "cancel", "reopen", "test", "schedule", "send", "duplicate", "delete"];

/**
 * The step that only a message in this state has: to write a draft, to take back a schedule, to correct what has failed.
 * Servers have their own words for these, so any that we don't know stands for it.
 */
export function ownStepOf({ status, allowedActions }: Pick<MessagingCampaign, "status" | "allowedActions">) {
  // The entries are searched because the status can be any text. Without a match the step is
  // undefined, and so is the function's result, whatever actions are allowed.
  const step = Object.entries(OWN_STEPS).find(([state]) => state === status)?.[1];
  // For "scheduled", ["cancel"] gives "cancel", and so does an unlisted word like ["unschedule"].
  // ["test"] gives undefined, as it is known to mean something else, and an empty list gives
  // undefined too.
  return allowedActions.some((action) => action === step || !KNOWN_ACTIONS.includes(action)) ? step : undefined;
}

export const CampaignPreflight = record({
  ready: flag,
  checks: list(record({ code: text, level: oneOf("warning", "error", "info"), message: text })),
  audience: record({ count: optional(number), label: text }),
  sms: object(
    record({
      characters: number,
      segments: number,
      encoding: textOr("gsm"),
      estimatedCostCents: optional(number),
      currency: textOr("USD"),
    }),
  ),
});
export type CampaignPreflight = Infer<typeof CampaignPreflight>;

export const CampaignTransition = record({ id, toStatus: text, actor, actorType: text, createdAt: moment });
export type CampaignTransition = Infer<typeof CampaignTransition>;

/**
 * Unlike a campaign's, the proposal's audience can be null and has to be checked before use. The
 * proposal has the message's texts but no design document.
 */
export const MessagingSuggestion = record({
  id,
  eventId: text,
  event: optional(MessagingEventRef),
  kind: text,
  title: text,
  rationale: text,
  status: textOr("pending"),
  estimatedAudience: optional(number),
  campaignId: text,
  automationId: text,
  createdAt: moment,
  expiresAt: moment,
  proposal: record({
    channel,
    purpose,
    name: text,
    ...content,
    subjectOptions: texts,
    audience: object(CampaignAudience),
    sendAt: moment,
    recipe: text,
    writtenByOrin: flag,
  }),
});
export type MessagingSuggestion = Infer<typeof MessagingSuggestion>;

/**
 * `channels` keeps the order of the server's list and drops words other than the two channels:
 * ["email", "push", "sms"] becomes ["email", "sms"], and the list can end up empty. Each starter
 * copy is null on its own, so having one for email says nothing about SMS.
 */
export const AutomationRecipe = record({
  key: text,
  name: text,
  description: text,
  /** The moment that the timing counts from, or "sell_through". */
  anchor: textOr("start"),
  offsetMinutes: optional(number),
  thresholdPercent: optional(number),
  channels: field((value) => readList(value).filter((each): each is Channel => each === "email" || each === "sms")),
  channel,
  purpose,
  audience: CampaignAudience,
  audienceLabel: text,
  starterCopy: record({ email: object(record(content)), sms: object(record(content)) }),
});
export type AutomationRecipe = Infer<typeof AutomationRecipe>;

const series = object(record({ name: text }));

/** Without an event and a series it covers all the brand's events. */
export const MessagingAutomation = record({
  id,
  recipe: text,
  name: text,
  status: oneOf("paused", "active"),
  channel,
  eventId: text,
  event: optional(MessagingEventRef),
  seriesId: text,
  series,
  audience: CampaignAudience,
  audienceLabel: text,
  offsetMinutes: optional(number),
  thresholdPercent: optional(number),
  ...content,
  designDocument,
  designId: text,
  runsCount: number,
  lastRunAt: moment,
  replacedBy: object(record({ scope: text, series })),
  updatedBy: actor,
  version,
});
export type MessagingAutomation = Infer<typeof MessagingAutomation>;

/**
 * The result is null until the server sends an object. Its two documents pass through the same
 * reader separately, so either can be null while the other is there.
 */
export const AssistantJob = record({
  id,
  status: oneOf("queued", "running", "succeeded", "failed"),
  error: text,
  result: object(
    record({
      subjectLines: texts,
      preheader: text,
      body: text,
      smsBody: text,
      designDocument,
      layoutDocument: designDocument,
    }),
  ),
});
export type AssistantJob = Infer<typeof AssistantJob>;

/**
 * `source` and `uploaded` together decide what can be done: only a brand's own template that
 * wasn't uploaded opens in the editor's form. There is no `eventId` here, so the event that a
 * template belongs to is known through `event` alone.
 */
export const MessagingTemplate = record({
  id,
  source: oneOf("brand", "starter"),
  channel,
  kind: text,
  /** An HTML design from the previous templates page. */
  uploaded: flag,
  enabled: trueUnlessDenied,
  name: text,
  description: text,
  category: text,
  event: optional(MessagingEventRef),
  previewHtml: text,
  previewUrl: text,
  ...content,
  designDocument,
  updatedBy: actor,
  version,
});
export type MessagingTemplate = Infer<typeof MessagingTemplate>;

export const MessagingDesign = record({
  id,
  name: text,
  source: oneOf("brand", "starter"),
  isDefault: flag,
  previewHtml: text,
  designDocument,
  updatedBy: actor,
  version,
});
export type MessagingDesign = Infer<typeof MessagingDesign>;

export const MessagingSettings = record({
  version,
  /** "21:00" */
  quietHoursStart: text,
  quietHoursEnd: text,
  weeklyMarketingLimit: optional(number),
  orinPlanningEnabled: flag,
});
export type MessagingSettings = Infer<typeof MessagingSettings>;

/**
 * The lists hold full campaigns and suggestions, so what works on a single record, such as
 * `ownStepOf`, works on these rows too.
 */
export const MessagingOverview = record({
  counts: record({ drafts: number, scheduled: number, failed: number, sent_30d: number, pendingSuggestions: number }),
  upcoming: list(MessagingCampaign),
  recent: list(MessagingCampaign),
  suggestions: list(MessagingSuggestion),
  sms: record({ status: textOr("none") }),
  settings: MessagingSettings,
});
export type MessagingOverview = Infer<typeof MessagingOverview>;
