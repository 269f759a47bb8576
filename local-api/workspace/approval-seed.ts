/*
 * Supplies the sample requests and rules of event "101". The requests are built from the moment
 * the world started, so their ages and deadlines come out the same whenever that is. Both lists
 * draw on the same three steps, so the rules lead to the people who appear in the requests.
 * Between them the requests show the first and second step, an urgent deadline, a long wait and a
 * refusal.
 */
import { DAY, HOUR } from "../clock.ts";
import { nameOf } from "../names.ts";
import { USERS } from "../seed.ts";
import { toIso } from "../times.ts";
import type { approvalRuleFields } from "./approval-rules.ts";
import type { approvalFields } from "./approvals.ts";
import type { Seed } from "./collection.ts";

/**
 * Also stands as the maker of decisions in the requests below, so the person decided upon and the
 * person asked are the same.
 */
const nora = { customer_id: 901, name: "Nora Vance" };
const pressOffice = { label: "Press office", approvers: [nora] };
/**
 * Two approvers in one step: the word of either is enough. User ids are strings and have to become
 * numbers to fit a `Person`.
 */
const production = {
  label: "Production",
  approvers: [USERS.owner, USERS.producer].map((user) => ({ customer_id: Number(user.id), name: nameOf(user) })),
};
/**
 * Comes second wherever it is used, so it is asked once the step before it has approved.
 */
const security = { label: "Security", approvers: [{ customer_id: 902, name: "Idris Bello" }] };

/**
 * What an entry leaves out, such as a status of "pending" or step 1, is what `approvalFields`
 * names as the default.
 */
export const seedApprovals: Seed<typeof approvalFields> = ({ startedAt }) => {
  // Negative values lie in the past: `after(-5 * HOUR)` is five hours before the start.
  const after = (ms: number) => toIso(startedAt.getTime() + ms);
  // While the event hasn't ended, request 1 is urgent by its deadline, as 24 hours are less than
  // two days, and request 2 by its wait, as 96 hours are more than 72. Request 4 was made two days
  // ago, but its second step began two hours ago, and the wait counts from there.
  return [
    {
      id: "1",
      eventId: "101",
      subject: { name: "Ada Kowalczyk", detail: "Photo pit pass · Quayside Courier" },
      facts: [{ key: "group_left", tone: "warning", count: 1 }],
      steps: [pressOffice, security],
      needed_by: after(DAY),
      requested_at: after(-5 * HOUR),
      step_started_at: after(-5 * HOUR),
    },
    {
      id: "2",
      eventId: "101",
      subject: { name: "Benedikt Aurelius von Hohenfels-Winterbourne", detail: "Press pass · The Long Wave Podcast" },
      facts: [{ key: "group_full", tone: "warning" }],
      steps: [pressOffice],
      requested_at: after(-4 * DAY),
      step_started_at: after(-4 * DAY),
    },
    {
      id: "3",
      eventId: "101",
      subject: { name: "Mei Tanaka", detail: "Press pass · Harbour Radio" },
      facts: [{ key: "group_left", tone: "neutral", count: 12 }],
      steps: [pressOffice],
      requested_at: after(-30 * HOUR),
    },
    {
      id: "4",
      eventId: "101",
      subject: { name: "Oskar Lind", detail: "Backstage pass · Tour photographer" },
      steps: [pressOffice, security],
      step: 2,
      requested_at: after(-2 * DAY),
      step_started_at: after(-2 * HOUR),
      decisions: [{ step: 1, decision: "approve", by: nora, reason: null, at: after(-2 * HOUR) }],
    },
    {
      id: "5",
      eventId: "101",
      subject_id: 22,
      subject: { name: "Duncan Rhee", detail: "Crew pass · Quayside Security" },
      facts: [{ key: "group_left", tone: "neutral", count: 11 }],
      requested_by: "Duncan Rhee",
      steps: [production],
      needed_by: after(30 * HOUR),
      requested_at: after(-3 * HOUR),
      step_started_at: after(-3 * HOUR),
    },
    {
      id: "6",
      eventId: "101",
      subject: { name: "Ines Falk", detail: "Crew pass · Quayside Security" },
      facts: [{ key: "group_left", tone: "neutral", count: 11 }],
      requested_by: "Duncan Rhee",
      steps: [production, security],
      requested_at: after(-4 * DAY),
      step_started_at: after(-4 * DAY),
    },
    {
      id: "7",
      eventId: "101",
      status: "declined",
      subject: { name: "Petra Holm", detail: "Press pass · Harbour Radio" },
      steps: [pressOffice],
      requested_at: after(-6 * DAY),
      decisions: [
        { step: 1, decision: "decline", by: nora, reason: "Harbour Radio already has a pass.", at: after(-5 * DAY) },
      ],
    },
  ];
};

/** Press is asked of two people in turn, and everybody who works for a contractor of the production. */
export const seedApprovalRules: Seed<typeof approvalRuleFields> = () => [
  { id: "1", eventId: "101", place: 0, organisation_kinds: ["press"], steps: [pressOffice, security] },
  { id: "2", eventId: "101", place: 1, organisation_kinds: ["contractor"], steps: [production] },
];
