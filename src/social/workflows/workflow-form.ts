/*
 * Turns auto-replies into form values and back, and says what is wrong with them.
 * toWorkflowFormValues fills the form from a saved auto-reply or a template, and toWorkflowInput
 * makes the service's input of it. The form holds texts for numbers and times, and keeps the
 * fields of every trigger and action side by side. shownValues blanks the ones that don't belong
 * to the current choice; validation expects its result, while toWorkflowInput applies it itself.
 * The small predicates on triggers and actions decide what belongs, so a new type has to be
 * considered in each of them.
 */
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { fromFieldTime, toFieldTime } from "@/kernel/format/dates";
import { LONGEST_MESSAGE } from "./flow-describe";
import type { ActionType, TriggerType } from "./flow-vocabulary";
import type { AutoReplyWorkflow, WorkflowTemplate, WorkflowTriggerConfig } from "./workflow";
import type { WorkflowInput } from "./workflow-service";

/** The texts that the fan is sent. */
const MESSAGES = {
  messageTemplate: "",
  followPrompt: "",
  emailPrompt: "",
  waitingListMessage: "",
  soldOutMessage: "",
  notOnSaleMessage: "",
  closedMessage: "",
  presaleOffer: "",
  handoffMessage: "",
  repostRequest: "",
};
export type MessageName = keyof typeof MESSAGES;

/** What the builder starts from, one value for each control. */
export const WORKFLOW_DEFAULTS = {
  accountId: null as number | null,
  name: "",
  triggerType: "comment_keyword" as TriggerType,
  triggerWords: [] as string[],
  matchMode: "contains" as WorkflowTriggerConfig["match"],
  mediaScope: "all" as WorkflowTriggerConfig["mediaScope"],
  mediaExternalIds: [] as string[],
  actionType: "send_ticket_link" as ActionType,
  eventId: "",
  ticketTypeIds: [] as string[],
  ...MESSAGES,
  createShortLink: true,
  requireFollow: false,
  askRepostPermission: false,
  /** One reply on each line. */
  publicReplies: "",
  oncePerPerson: true,
  endsWithEvent: true,
  startsAt: "",
  endsAt: "",
  dailyCap: "",
};
export type WorkflowFormValues = typeof WORKFLOW_DEFAULTS;

/**
 * Missing numbers become empty controls: an account or event of 0 turns into null or "", and a cap
 * of null into "". Lists are copied, so editing the form leaves the saved record as it was.
 */
export function toWorkflowFormValues(
  saved: AutoReplyWorkflow | WorkflowTemplate,
  defaults: WorkflowFormValues = WORKFLOW_DEFAULTS,
): WorkflowFormValues {
  const { triggerConfig: trigger, actionConfig: action } = saved;
  // The message names are the same in the form and in the action's settings, so they are copied by
  // name; a text added to MESSAGES must exist in both.
  const messages = Object.keys(MESSAGES).map((name) => [name, action[name as MessageName]]);
  return {
    ...defaults,
    ...(Object.fromEntries(messages) as typeof MESSAGES),
    accountId: saved.accountId || null,
    name: saved.name,
    triggerType: saved.triggerType,
    triggerWords: [...trigger.words],
    matchMode: trigger.match,
    mediaScope: trigger.mediaScope,
    mediaExternalIds: [...trigger.mediaExternalIds],
    actionType: saved.actionType,
    eventId: action.eventId ? String(action.eventId) : "",
    ticketTypeIds: action.ticketTypeIds.map(String),
    createShortLink: action.createShortLink,
    requireFollow: action.requireFollow,
    askRepostPermission: action.askRepostPermission,
    publicReplies: action.publicReplies.join("\n"),
    oncePerPerson: trigger.oncePerPerson,
    endsWithEvent: trigger.endsWithEvent,
    startsAt: toFieldTime(trigger.startsAt),
    endsAt: toFieldTime(trigger.endsAt),
    dailyCap: String(trigger.dailyCap ?? ""),
  };
}

export const usesWords = (trigger: TriggerType): boolean => trigger !== "story_mention";
/**
 * A story reply may have words but can do without them, unlike comments and direct messages.
 */
const needsWords = (trigger: TriggerType) => trigger === "comment_keyword" || trigger === "dm_keyword";
export const needsEvent = (action: ActionType): boolean => action !== "story_mention_thanks";
export const hasTicketTypes = (action: ActionType): boolean =>
  action === "send_invitation_dm" || action === "follower_presale_signup";
/**
 * A public reply answers a comment, so other triggers have none, and the thanks have none even
 * after a comment.
 */
export const hasPublicReplies = ({ triggerType, actionType }: WorkflowFormValues): boolean =>
  triggerType === "comment_keyword" && actionType !== "story_mention_thanks";

/** The messages that can be written for an action, in the order in which they are asked for. */
export function messagesOf({ actionType, requireFollow, askRepostPermission }: WorkflowFormValues): MessageName[] {
  // The order of these tests is free, as each action matches one at most; what falls through is
  // send_ticket_link.
  if (actionType === "follower_presale_signup") return ["followPrompt", "emailPrompt"];
  if (actionType === "send_event_info") return ["handoffMessage"];
  if (actionType === "send_invitation_dm") return ["messageTemplate"];
  // The request to repost is asked for once the permission is ticked, so its text is blanked by
  // shownValues when the tick goes.
  if (actionType === "story_mention_thanks")
    return ["messageTemplate", ...(askRepostPermission ? (["repostRequest"] as const) : [])];
  return [
    "messageTemplate",
    ...(requireFollow ? (["followPrompt"] as const) : []),
    "notOnSaleMessage",
    "presaleOffer",
    "soldOutMessage",
    "waitingListMessage",
    "closedMessage",
  ];
}

/** Without what was typed for another trigger or action. The form keeps that, for changing back. */
export function shownValues(values: WorkflowFormValues): WorkflowFormValues {
  // Reads the choice from the full values, then empties each message that isn't in the list. For
  // send_event_info a sold-out text of 2000 letters becomes "", and so can't fail the length
  // check.
  const shown = messagesOf(values);
  const messages = Object.keys(MESSAGES).map((name) => [
    name,
    shown.includes(name as MessageName) ? values[name as MessageName] : "",
  ]);
  // The chosen posts themselves stay in the copy; with the scope back at "all" they are neither
  // checked here nor put in the request by workflowBody.
  const isAboutPosts = values.triggerType === "comment_keyword";
  return {
    ...values,
    ...(Object.fromEntries(messages) as typeof MESSAGES),
    triggerWords: usesWords(values.triggerType) ? values.triggerWords : [],
    mediaScope: isAboutPosts ? values.mediaScope : "all",
    ticketTypeIds: hasTicketTypes(values.actionType) ? values.ticketTypeIds : [],
    publicReplies: hasPublicReplies(values) ? values.publicReplies : "",
  };
}

/** The most of each; `message` holds for every message to the fan. */
const LIMITS = {
  words: 20,
  wordLength: 50,
  posts: 50,
  message: LONGEST_MESSAGE,
  publicReplies: 10,
  publicReplyLength: 300,
  dailyCap: 10_000,
};
export const MOST_POSTS = LIMITS.posts;

/** Each refusal, with the limit that its text names. */
export const WORKFLOW_ERRORS = {
  accountRequired: 0,
  nameRequired: 0,
  wordsRequired: 0,
  dmWordsRequired: 0,
  tooManyWords: LIMITS.words,
  wordTooLong: LIMITS.wordLength,
  postsRequired: 0,
  tooManyPosts: LIMITS.posts,
  eventRequired: 0,
  followPromptRequired: 0,
  emailPromptRequired: 0,
  promptTooLong: LIMITS.message,
  messageRequired: 0,
  messageTooLong: LIMITS.message,
  linkRequired: 0,
  ticketLinkRequired: 0,
  waitingListLinkRequired: 0,
  tooManyPublicReplies: LIMITS.publicReplies,
  publicReplyTooLong: LIMITS.publicReplyLength,
  dailyCapInvalid: LIMITS.dailyCap,
  endBeforeStart: 0,
};
type WorkflowError = keyof typeof WORKFLOW_ERRORS;

/** Fans write the same word in many ways. */
const wordsOf = (typed: readonly string[]) => [
  ...new Set(typed.map((word) => word.trim().replaceAll(/\s+/g, " ").toLowerCase()).filter(Boolean)),
];
/**
 * Blank lines count neither as replies nor towards their limit: "One\n\n Two " gives "One" and
 * "Two".
 */
const linesOf = (text: string) =>
  text
    .split("\n")
    .map((line) => line.trim())
    .filter(Boolean);
/**
 * Whole digits or nothing: "07" becomes 7, while "1.5", "-3" and "ten" give null. An empty text
 * gives null too, which means no limit, so the validation has to tell the two apart.
 */
const capOf = (text: string) => (/^\d+$/.test(text.trim()) ? toPositiveSafeInteger(text.trim()) : null);

/** What is wrong, by field. Of `shownValues`, so that nobody is held up by what isn't on the screen. */
export function validateWorkflowForm(
  values: WorkflowFormValues,
): Partial<Record<keyof WorkflowFormValues, WorkflowError>> {
  const found: ReturnType<typeof validateWorkflowForm> = {};
  /** The first rule that is broken; one for the same field that comes later takes its place. */
  function check(name: keyof WorkflowFormValues, rules: Partial<Record<WorkflowError, boolean>>): void {
    // Entries come in the order in which the rules are written, so the more specific or more
    // urgent rule has to stand first.
    const [broken] = Object.entries(rules).find(([, isBroken]) => isBroken) ?? [];
    if (broken) found[name] = broken as WorkflowError;
  }
  const { triggerType, actionType, messageTemplate } = values;
  const isTooLong = (text: string) => text.trim().length > LIMITS.message;
  // The placeholder must appear exactly so, in small letters and without spaces inside the braces.
  const lacksLink = (text: string) => !text.includes("{link}");

  check("accountId", { accountRequired: !values.accountId });
  check("name", { nameRequired: !values.name.trim() });
  if (usesWords(triggerType)) {
    // Counts what would be saved, not what was typed: " Tickets" and "tickets" are one word, and a
    // list of blanks is none.
    const words = wordsOf(values.triggerWords);
    // A direct message without words breaks both of the first two rules and gets the one of its
    // own, as that stands first.
    const isMissing = !words.length && needsWords(triggerType);
    check("triggerWords", {
      dmWordsRequired: isMissing && triggerType === "dm_keyword",
      wordsRequired: isMissing,
      tooManyWords: words.length > LIMITS.words,
      wordTooLong: words.some((word) => word.length > LIMITS.wordLength),
    });
  }
  // With another scope the picked posts don't matter, so too many of them or none is no problem.
  if (triggerType === "comment_keyword" && values.mediaScope === "selected") {
    const { length } = values.mediaExternalIds;
    check("mediaExternalIds", { postsRequired: !length, tooManyPosts: length > LIMITS.posts });
  }
  check("eventId", { eventRequired: !values.eventId && needsEvent(actionType) });

  // Both prompts are required here. send_event_info has no required text, so its hand-off message
  // meets just the length check below; the remaining actions need the main message.
  if (actionType === "follower_presale_signup") {
    const { followPrompt, emailPrompt } = values;
    check("followPrompt", { followPromptRequired: !followPrompt.trim(), promptTooLong: isTooLong(followPrompt) });
    check("emailPrompt", { emailPromptRequired: !emailPrompt.trim(), promptTooLong: isTooLong(emailPrompt) });
  } else if (actionType !== "send_event_info")
    check("messageTemplate", {
      messageRequired: !messageTemplate.trim(),
      // Its counter shows what is typed, blanks and all.
      messageTooLong: messageTemplate.length > LIMITS.message,
      linkRequired: actionType === "send_invitation_dm" && lacksLink(messageTemplate),
      ticketLinkRequired: actionType === "send_ticket_link" && lacksLink(messageTemplate),
    });
  // These may be left empty. Their length is taken without outer blanks, unlike that of the main
  // message.
  for (const name of [
    "waitingListMessage",
    "soldOutMessage",
    "notOnSaleMessage",
    "closedMessage",
    "presaleOffer",
    "handoffMessage",
    "repostRequest",
  ] as const)
    check(name, { promptTooLong: isTooLong(values[name]) });
  // Has to come after the length checks, as a later problem replaces an earlier one: a waiting
  // list text that is too long and has no link is reported for the link. When the link is there,
  // the length problem stays.
  if (actionType === "send_ticket_link") {
    const { waitingListMessage, followPrompt } = values;
    check("waitingListMessage", {
      waitingListLinkRequired: !!waitingListMessage.trim() && lacksLink(waitingListMessage),
    });
    // Optional for this action, so just its length is checked; without requireFollow, shownValues
    // has already emptied it.
    check("followPrompt", { promptTooLong: isTooLong(followPrompt) });
  }
  // Replies are measured line by line after trimming, the same way in which toWorkflowInput splits
  // them.
  if (triggerType === "comment_keyword") {
    const replies = linesOf(values.publicReplies);
    check("publicReplies", {
      tooManyPublicReplies: replies.length > LIMITS.publicReplies,
      publicReplyTooLong: replies.some((reply) => reply.length > LIMITS.publicReplyLength),
    });
  }
  const cap = capOf(values.dailyCap);
  // An empty field passes as no limit. Anything else must give a number from 1 to 10,000, so "0"
  // and "10001" are both refused.
  check("dailyCap", { dailyCapInvalid: !!values.dailyCap.trim() && (!cap || cap > LIMITS.dailyCap) });
  const { startsAt, endsAt } = values;
  // The times are compared as texts, which follows the clock as long as both are written alike,
  // year first, as in 2027-01-01T10:00:00. Equal times are refused, and one open end is fine.
  check("endsAt", { endBeforeStart: !!startsAt && !!endsAt && endsAt <= startsAt });
  return found;
}

/**
 * Meant for values that passed the validation: a missing account becomes 0 here, and so does an
 * empty event, without complaint. For the thanks that 0 is expected, and buildActionConfigBody
 * leaves it out.
 */
export function toWorkflowInput(values: WorkflowFormValues): WorkflowInput {
  // All that follows has to read from this copy, or texts of another action would be saved along.
  const shown = shownValues(values);
  const { accountId, name, triggerType, actionType, oncePerPerson, endsWithEvent } = shown;
  // The action's settings take over the whole form, with numbers and lines in place of texts. The
  // surplus names do no harm, as buildActionConfigBody picks its fields by action.
  return {
    accountId: accountId ?? 0,
    name: name.trim(),
    triggerType,
    triggerConfig: {
      words: wordsOf(shown.triggerWords),
      match: shown.matchMode,
      mediaScope: shown.mediaScope,
      mediaExternalIds: shown.mediaExternalIds,
      oncePerPerson,
      endsWithEvent,
      startsAt: fromFieldTime(shown.startsAt),
      endsAt: fromFieldTime(shown.endsAt),
      dailyCap: capOf(shown.dailyCap),
    },
    actionType,
    actionConfig: {
      ...shown,
      eventId: Number(shown.eventId),
      ticketTypeIds: shown.ticketTypeIds.map(Number),
      publicReplies: linesOf(shown.publicReplies),
    },
  };
}

/** The builder's steps, with what is asked in each. */
export const WORKFLOW_STEPS = {
  trigger: ["accountId", "name", "triggerType", "triggerWords", "matchMode", "mediaScope", "mediaExternalIds"],
  action: ["actionType", "eventId", "ticketTypeIds", ...Object.keys(MESSAGES), "publicReplies"],
  options: ["oncePerPerson", "endsWithEvent", "startsAt", "endsAt", "dailyCap"],
  review: [],
} satisfies Record<string, string[]>;
type WorkflowStep = keyof typeof WORKFLOW_STEPS;
/**
 * Keeps the order in which the steps are written above: trigger, action, options, review. Moving a
 * key there moves the step.
 */
export const WORKFLOW_STEP_NAMES = Object.keys(WORKFLOW_STEPS) as WorkflowStep[];
