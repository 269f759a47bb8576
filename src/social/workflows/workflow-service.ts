/*
 * Sends auto-replies to the server and reads the answers back. Inputs in camel case become bodies
 * in snake case, cut down to the settings that the chosen action takes. An update also compares
 * the settings before and after, so that unchanged ones go back just as the server sent them.
 * Changes to a saved auto-reply carry its lock version. createWorkflow joins saving and switching
 * on, and reports a half success as a result rather than as an error.
 */
import { apiClient } from "@/kernel/api/api-client";
import { isPassingFailure, isVersionConflict } from "@/kernel/api/failures";
import { readAnswer, toSnakeCase } from "@/kernel/api/record";
import { isSame } from "@/kernel/form/form-values";
import type { Attempt } from "@/kernel/form/useWrite";
import type { ActionType, TriggerType } from "./flow-vocabulary";
import {
  AutoReplyWorkflow,
  workflowPath,
  workflowsPath,
  type WorkflowActionConfig,
  type WorkflowStatus,
  type WorkflowTriggerConfig,
} from "./workflow";

export interface WorkflowInput {
  accountId: number;
  name: string;
  triggerType: TriggerType;
  triggerConfig: WorkflowTriggerConfig;
  actionType: ActionType;
  actionConfig: WorkflowActionConfig;
}

/** What each action takes of the settings. */
const ACTION_FIELDS: Record<ActionType, (keyof WorkflowActionConfig)[]> = {
  send_invitation_dm: ["eventId", "ticketTypeIds", "messageTemplate", "createShortLink"],
  follower_presale_signup: ["eventId", "ticketTypeIds", "followPrompt", "emailPrompt"],
  send_ticket_link: [
    "eventId",
    "messageTemplate",
    "waitingListMessage",
    "soldOutMessage",
    "notOnSaleMessage",
    "closedMessage",
    "presaleOffer",
    "followPrompt",
    "requireFollow",
  ],
  send_event_info: ["eventId", "handoffMessage"],
  story_mention_thanks: ["messageTemplate", "askRepostPermission", "repostRequest"],
};

/**
 * Picks the action's fields by name, so whatever else the config holds is dropped. The event is
 * optional for the thanks and goes along when above 0; public replies need a comment trigger and
 * an action other than the thanks.
 */
export function buildActionConfigBody(config: WorkflowActionConfig, action: ActionType, trigger: TriggerType) {
  const isThanks = action === "story_mention_thanks";
  const fields = [
    ...ACTION_FIELDS[action],
    ...(isThanks && config.eventId > 0 ? (["eventId"] as const) : []),
    ...(!isThanks && trigger === "comment_keyword" ? (["publicReplies"] as const) : []),
  ];
  return toSnakeCase(Object.fromEntries(fields.map((field) => [field, config[field]])));
}

function workflowBody({ accountId, name, triggerType, triggerConfig, actionType, actionConfig }: WorkflowInput) {
  // The posts are taken out first, so that they are sent just when the scope is "selected".
  const { mediaExternalIds, ...trigger } = triggerConfig;
  return {
    account_id: accountId,
    name,
    trigger_type: triggerType,
    trigger_config: toSnakeCase({ ...trigger, ...(trigger.mediaScope === "selected" && { mediaExternalIds }) }),
    action_type: actionType,
    action_config: buildActionConfigBody(actionConfig, actionType, triggerType),
  };
}

/** A saved auto-reply's new settings, beside those that were on the screen before. */
export interface WorkflowChange {
  input: WorkflowInput;
  before: WorkflowInput;
  /**
   * The settings as the server wrote them, in snake case, including values and names this page
   * can't read.
   */
  sentConfigs: AutoReplyWorkflow["sentConfigs"];
  lockVersion: number;
}

type Settings = Record<string, unknown>;

/** What nobody has changed goes back as it came, also where this page doesn't know the value or the setting. */
function keepUnchanged(sent: Settings, before: Settings, after: Settings, known: Settings = {}): Settings {
  // A sent setting is kept if it isn't null and the page's value is the same before and after. One
  // that the page knows but the action no longer takes is dropped, while an unknown name stays, as
  // it is missing on both sides.
  const kept = Object.entries(sent).filter(
    ([name, value]) => value !== null && isSame(before[name], after[name]) && (name in after || !(name in known)),
  );
  // The kept ones come last so that they win. A sent match of "regex" would be read as "exact"; if
  // nobody touches it, "regex" goes back and not "exact".
  return { ...after, ...Object.fromEntries(kept) };
}

function changedBody({ input, before, sentConfigs }: WorkflowChange) {
  const [old, next] = [workflowBody(before), workflowBody(input)];
  // With another trigger or action the old settings may no longer fit, so neither config takes
  // anything over, even if just one of the two types changed.
  if (old.trigger_type !== next.trigger_type || old.action_type !== next.action_type) return next;
  // Holds the names of other actions' settings as well, which is how keepUnchanged tells a
  // leftover from a name that is new to this page.
  const known = toSnakeCase(before.actionConfig);
  return {
    ...next,
    trigger_config: keepUnchanged(sentConfigs.trigger, old.trigger_config, next.trigger_config),
    action_config: keepUnchanged(sentConfigs.action, old.action_config, next.action_config, known),
  };
}

export const WorkflowsService = {
  get: async (brandId: string, id: number) =>
    readAnswer(AutoReplyWorkflow, await apiClient.get(workflowPath(brandId, id))),
  create: async (brandId: string, input: WorkflowInput, attempt: Attempt) =>
    readAnswer(AutoReplyWorkflow, await apiClient.post(workflowsPath(brandId), workflowBody(input), attempt)),
  update: async (brandId: string, id: number, change: WorkflowChange, attempt: Attempt) => {
    const body = { ...changedBody(change), lock_version: change.lockVersion };
    return readAnswer(AutoReplyWorkflow, await apiClient.patch(workflowPath(brandId, id), body, attempt));
  },
  // Sends nothing but the status and the version, so settings this page can't read are not in the
  // request.
  setStatus: async (brandId: string, id: number, status: WorkflowStatus, lockVersion: number) => {
    const body = { status, lock_version: lockVersion };
    return readAnswer(AutoReplyWorkflow, await apiClient.patch(workflowPath(brandId, id), body));
  },
  remove: (brandId: string, id: number, lockVersion: number, attempt: Attempt) =>
    apiClient.delete(workflowPath(brandId, id), { ...attempt, params: { lock_version: lockVersion } }),
  // The lock version travels in the body here, whereas remove puts it in the query.
  launchPresale: (brandId: string, id: number, launch: PresaleLaunch, lockVersion: number, attempt: Attempt) =>
    apiClient.post(`${workflowPath(brandId, id)}/launch`, toSnakeCase({ ...launch, lockVersion }), attempt),
};

/** What the fans of a presale are sent. */
export interface PresaleLaunch {
  emailSubject: string;
  emailBody: string;
  dmMessage: string;
  /** None stands for all. */
  ticketTypeIds: number[];
}

export interface CreatedWorkflow {
  workflow: AutoReplyWorkflow;
  /** Why it is saved but not switched on. */
  activationError?: unknown;
  /** Nobody could say whether it is on. */
  isUnconfirmed?: boolean;
}

/** Somebody may have been first, or the answer was lost. */
const mayBeOn = (failure: unknown) => isVersionConflict(failure) || isPassingFailure(failure);

/**
 * A failed save is thrown to the caller. Once the auto-reply exists, a failure to switch it on is
 * returned beside it instead, so that it isn't taken for a failed save.
 */
export async function createWorkflow(
  brandId: string,
  { input, turnOn }: { input: WorkflowInput; turnOn: boolean },
  attempt: Attempt,
): Promise<CreatedWorkflow> {
  const workflow = await WorkflowsService.create(brandId, input, attempt);
  if (!turnOn) return { workflow };
  try {
    // Uses the version from the creation's answer, so a change made in between can be noticed as a
    // conflict.
    return { workflow: await WorkflowsService.setStatus(brandId, workflow.id, "active", workflow.lockVersion) };
  } catch (activationError) {
    // A plain refusal settles it: the created record and the reason are enough, without another
    // request.
    if (!mayBeOn(activationError)) return { workflow, activationError };
    try {
      // After a conflict or a lost answer, the server is asked how things stand. If it is active,
      // the error no longer matters and is left out; if not, the fresh record goes back with the
      // reason.
      const current = await WorkflowsService.get(brandId, workflow.id);
      return current.status === "active" ? { workflow: current } : { workflow: current, activationError };
    } catch {
      // The check failed as well, so the record from the creation is returned, whose status may be
      // out of date.
      return { workflow, activationError, isUnconfirmed: true };
    }
  }
}
