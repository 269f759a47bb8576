/*
 * Pins down the rules between the builder's form, the saved auto-reply and the request body. The
 * form tests start from one valid set of values and lay a few changes over it, so a failure points
 * at those changes. The others follow values through toWorkflowInput and parse, or check the names
 * in the action's body and the text chosen for a run's outcome.
 */
import { describe, expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { AutoReplyWorkflow, type WorkflowActionConfig } from "./workflow";
import {
  shownValues,
  toWorkflowFormValues,
  toWorkflowInput,
  validateWorkflowForm,
  WORKFLOW_DEFAULTS,
  type WorkflowFormValues,
} from "./workflow-form";
import { buildActionConfigBody } from "./workflow-service";
import { outcomeKey } from "./WorkflowResults";

/**
 * Valid as it stands, which the first row of the table checks; each other row then shows just the
 * problems its own changes bring.
 */
const GOOD: WorkflowFormValues = {
  ...WORKFLOW_DEFAULTS,
  accountId: 1,
  name: "Ticket link",
  triggerWords: ["tickets"],
  eventId: "101",
  messageTemplate: "Here: {link}",
};

// The whole result is compared, so an extra problem fails a row too. "{link}" padded to 1000
// passes and to 1001 doesn't, which fixes the limit. The waiting list text of 1001 letters is both
// too long and without a link, and the link problem, checked later, is the one that stays.
test.each<[Partial<WorkflowFormValues>, ReturnType<typeof validateWorkflowForm>]>([
  [{}, {}],
  [
    { accountId: null, name: " " },
    { accountId: "accountRequired", name: "nameRequired" },
  ],
  [{ triggerWords: [" ", ""] }, { triggerWords: "wordsRequired" }],
  [{ triggerType: "dm_keyword", triggerWords: [] }, { triggerWords: "dmWordsRequired" }],
  [{ triggerType: "story_reply", triggerWords: [] }, {}],
  [{ mediaScope: "selected" }, { mediaExternalIds: "postsRequired" }],
  [{ eventId: "" }, { eventId: "eventRequired" }],
  [{ actionType: "story_mention_thanks", eventId: "", messageTemplate: "Thanks!" }, {}],
  [{ actionType: "send_invitation_dm", messageTemplate: "You're in" }, { messageTemplate: "linkRequired" }],
  [{ messageTemplate: "{link}".padEnd(1000, "x") }, {}],
  [{ messageTemplate: "{link}".padEnd(1001, "x") }, { messageTemplate: "messageTooLong" }],
  [{ waitingListMessage: "x".repeat(1001) }, { waitingListMessage: "waitingListLinkRequired" }],
  [{ dailyCap: "07" }, {}],
  ...["0", "1.5", "-3", "ten"].map((dailyCap): [Partial<WorkflowFormValues>, object] => [
    { dailyCap },
    { dailyCap: "dailyCapInvalid" },
  ]),
  [{ startsAt: "2027-01-01T10:00:00", endsAt: "2027-01-01T10:00:00" }, { endsAt: "endBeforeStart" }],
])("of %o the form says %o", (values, problems) => {
  expect(validateWorkflowForm({ ...GOOD, ...values })).toEqual(problems);
});

// The text of 2000 letters would be too long if it counted. shownValues empties it in a copy, and
// the last line checks that the form's own values still hold it.
test("texts that were typed for another action neither hold up the save nor are sent, and come back with it", () => {
  const values = { ...GOOD, actionType: "send_event_info" as const, soldOutMessage: "x".repeat(2000) };
  expect(validateWorkflowForm(shownValues(values))).toEqual({});
  expect(toWorkflowInput(values).actionConfig.soldOutMessage).toBe("");
  expect(values.soldOutMessage).not.toBe("");
});

// Two values come back tidied: "07" is read as the number 7, and the replies lose their blank line
// and outer spaces.
test("what is saved comes back into the form as it was", () => {
  const values = { ...GOOD, dailyCap: "07", publicReplies: "One\n\n Two ", startsAt: "2027-01-01T10:00:00" };
  const { triggerConfig, actionConfig, ...input } = toWorkflowInput(values);
  const saved = parse(AutoReplyWorkflow, { id: 1, ...input, triggerConfig, actionConfig });
  expect(toWorkflowFormValues(saved)).toEqual({ ...values, dailyCap: "7", publicReplies: "One\nTwo" });
});

describe("the action's settings", () => {
  // An eventId of 0 stands for no event: the thanks leave it out, while send_event_info names it
  // regardless.
  const config = { eventId: 0, publicReplies: ["Look!"], messageTemplate: "Hi" } as unknown as WorkflowActionConfig;
  test.each([
    ["story_mention_thanks", "comment_keyword", ["message_template", "ask_repost_permission", "repost_request"]],
    ["send_event_info", "comment_keyword", ["event_id", "handoff_message", "public_replies"]],
    ["send_event_info", "dm_keyword", ["event_id", "handoff_message"]],
  ] as const)("of %s after %s are %o", (action, trigger, fields) => {
    // The order counts as well: the action's own fields come first, then public_replies, which
    // needs a comment as the trigger.
    expect(Object.keys(buildActionConfigBody(config, action, trigger))).toEqual(fields);
  });
});

// "live_comment" isn't among the trigger types, so triggerType falls back to the first while the
// raw word stays. The missing lock version becomes 1 and the unreadable cap null.
test("an auto-reply of a newer kind keeps the server's words for it", () => {
  const read = parse(AutoReplyWorkflow, { id: 1, trigger_type: "live_comment", trigger_config: { daily_cap: "abc" } });
  expect(read).toMatchObject({ triggerType: "comment_keyword", rawTriggerType: "live_comment", lockVersion: 1 });
  expect(read.triggerConfig.dailyCap).toBeNull();
});

// A failed run is told by its status even if it names an outcome; a skipped one is told by its
// reason.
test("an answer that wasn't sent isn't called one", () => {
  expect(outcomeKey({ status: "failed", outcome: "ticket_link" }, "send_ticket_link")).toBe("outcomes.notSent");
  expect(outcomeKey({ status: "skipped", outcome: "daily_limit" }, "send_invitation_dm")).toBe(
    "outcomeKinds.daily_limit",
  );
  expect(outcomeKey({ status: "sent", outcome: null }, "send_invitation_dm")).toBe("outcomes.sent");
  expect(outcomeKey({ status: "matched", outcome: null }, "send_ticket_link")).toBe("outcomes.inProgress");
});
