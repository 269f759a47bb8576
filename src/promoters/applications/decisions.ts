// What a decision sends, and what its answer means to the reviewer.
import type { TFunction } from "i18next";
import { commissionOfChoice } from "../commission-choice";
import type { ApplicationDecisionResult, Decision } from "./application";

/**
 * The limit is on applications named one by one. A decision on a filter's matches sends no ids and
 * is not held to it.
 */
export const MOST_AT_A_TIME = 100;

/**
 * What the decision form holds. Which fields are sent depends on the decision, so values left over
 * from another choice may stay here.
 */
export interface DecisionValues {
  scope: "event" | "brand";
  /**
   * A picker's value: "default", another mode, or "structure:" and an id, such as "structure:4".
   */
  commission: string;
  notifyApplicant: boolean;
  message: string;
  teamNote: string;
  questions: string[];
}

export const NEW_DECISION: DecisionValues = {
  scope: "event",
  commission: "default",
  notifyApplicant: true,
  message: "",
  teamNote: "",
  questions: [],
};

/** The applications as the reviewer saw them. */
type Seen = readonly { id: string; version: number }[];

/** All that match a list's filters, as it stood when the reviewer saw it. */
export interface EveryMatch {
  /**
   * `updated` is a text used as a flag: whatever is not empty is sent as true.
   */
  filter: { status: string; suggestion: string; updated: string; eventId: string };
  asOf: string;
  expectedTotal: number;
}

type ApplicationDecisionInput = DecisionValues & { decision: Decision; language: string };

/**
 * Also used for undoing approvals, so the limit holds there too. The error is thrown before a
 * request goes out.
 */
export function idsAndVersionsOf(applications: Seen) {
  // Sending only the first hundred would look like success.
  if (applications.length > MOST_AT_A_TIME) throw new RangeError("Too many applications for one decision.");
  // Ids become numbers in the list, but remain text as the keys of `versions`: id "7" at version 2
  // gives [7] and { "7": 2 }. An id given twice would be listed twice, with its last version kept.
  return {
    application_ids: applications.map(({ id }) => Number(id)),
    versions: Object.fromEntries(applications.map(({ id, version }) => [id, version])),
  };
}

/**
 * The part both request builders share. Fields are picked by name, so the applications or filter
 * that arrive with the input at runtime don't slip into the body. Those set to undefined vanish
 * when the body is written as JSON.
 */
function wishesOf({ decision, language, ...values }: ApplicationDecisionInput) {
  const message = values.message.trim();
  // A request for information carries no scope, commission or team note. The Set removes repeated
  // questions and keeps the order of their first appearance.
  if (decision === "request_info") return { decision, message, questions: [...new Set(values.questions)], language };
  // Only an approval uses the chosen scope and commission; a decline goes out with "event"
  // whatever the form holds. A message of mere spaces, or one the applicant won't be notified of,
  // is left out.
  return {
    decision,
    scope: decision === "approve" ? values.scope : "event",
    notify_applicant: values.notifyApplicant,
    message: (values.notifyApplicant && message) || undefined,
    commission: decision === "approve" ? commissionOfChoice(values.commission) : undefined,
    team_note: values.teamNote.trim() || undefined,
    language,
  };
}

export const buildApplicationDecision = (input: ApplicationDecisionInput & { applications: Seen }) => ({
  ...wishesOf(input),
  ...idsAndVersionsOf(input.applications),
});

/**
 * Sends the filter instead of ids, with the time and total the reviewer saw, since no versions of
 * single applications go along.
 */
export function buildFilteredApplicationDecision(input: ApplicationDecisionInput & EveryMatch) {
  // Empty filters are left out rather than sent as empty text; `status` is sent as it is.
  const { status, suggestion, updated, eventId } = input.filter;
  return {
    ...wishesOf(input),
    filter: {
      status,
      suggestion: suggestion || undefined,
      updated: !!updated || undefined,
      event_id: eventId || undefined,
    },
    as_of: input.asOf,
    expected_total: input.expectedTotal,
  };
}

export const skippedFor = ({ skipped }: ApplicationDecisionResult, reason: string): number =>
  skipped.filter((entry) => entry.reason === reason).length;

/**
 * Sorts an answer into counts. Those skipped as "already" count as done, and unavailable is the
 * remainder, so a reason not known here still shows up. With 2 changed and one each skipped as
 * "already", "moved" and "gone", 3 are done, 1 moved and 1 is unavailable.
 */
export function tallyDecisionResult(result: ApplicationDecisionResult) {
  const { changed, skipped } = result;
  const [already, moved] = [skippedFor(result, "already"), skippedFor(result, "moved")];
  return {
    done: changed.length + already,
    alreadyOnTeam: changed.filter((entry) => entry.alreadyOnTeam).length,
    commissionKept: changed.filter((entry) => entry.commission?.result === "already_set").length,
    moved,
    unavailable: skipped.length - already - moved,
  };
}
type DecisionTally = ReturnType<typeof tallyDecisionResult>;

export interface Notice {
  text: string;
  tone: "success" | "warning";
}

/** Those of the texts whose count is above 0. */
export const noticesOf = (t: TFunction, counted: [key: string, count: number, tone: Notice["tone"]][]): Notice[] =>
  counted.filter(([, count]) => count > 0).map(([key, count, tone]) => ({ text: t(key, { count }), tone }));

/**
 * The last part of each decision's translation key.
 */
const OUTCOMES = { approve: "approved", decline: "declined", request_info: "infoRequested" };

/**
 * People already on the team are part of `done`, so an approval subtracts them to avoid counting
 * them in two notices. The order matters: `useDecide` attaches the undo offer to the first notice
 * left after the zero counts are dropped.
 */
export const decisionNotices = (t: TFunction, decision: Decision, tally: DecisionTally): Notice[] =>
  noticesOf(t, [
    [
      `promoterApplications:notices.${OUTCOMES[decision]}`,
      tally.done - (decision === "approve" ? tally.alreadyOnTeam : 0),
      "success",
    ],
    ["promoterApplications:notices.alreadyOnTeam", tally.alreadyOnTeam, "success"],
    ["promoterCommission:approval.alreadySet", tally.commissionKept, "warning"],
    ["promoterApplications:notices.moved", tally.moved, "warning"],
    ["promoterApplications:notices.unavailable", tally.unavailable, "warning"],
  ]);
