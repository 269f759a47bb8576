import { DAY, HOUR } from "../clock.ts";
import { toIso } from "../times.ts";
import type { approvalFields } from "./approvals.ts";
import type { Seed } from "./collection.ts";

const nora = { customer_id: 901, name: "Nora Vance" };
const pressOffice = { label: "Press office", approvers: [nora] };
const security = { label: "Security", approvers: [{ customer_id: 902, name: "Idris Bello" }] };

export const seedApprovals: Seed<typeof approvalFields> = ({ startedAt }) => {
  const after = (ms: number) => toIso(startedAt.getTime() + ms);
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
  ];
};
