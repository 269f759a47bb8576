/*
 * Keeps a table of things to be settled before an event, and serves it for reading, for changing
 * the status and for three actions. The collection does the common work. Each action gets the row,
 * refuses with 409 where the row has nothing to act on, and otherwise returns the fields that
 * change. Clearing the signal or the draft in that answer is what stops the same action from being
 * done twice.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { toIso } from "../../times.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../collection.ts";
import { sendEventEmail } from "../email-look.ts";

/**
 * This part of the row is also handed to the collection as its `fields`; the rest of `watched` is
 * known to the table alone.
 */
const fields = { status: "pending" };

const watched = {
  ...fields,
  title: "",
  description: "",
  due_offset_days: noNumber,
  escalation_reason: noText,
  signal: null as { id: number; summary: string } | null,
  draft_email: null as { to: string; subject: string; body: string } | null,
  chased_at: noText,
};

/** What the assistant watches over until the event. */
const operationsTasks = workspaceTable(watched, () => [
  {
    id: "1",
    eventId: "101",
    title: "Insurance certificate from the stage builder",
    description: "Every contractor on site needs one.",
    due_offset_days: -10,
    escalation_reason: "It is overdue, and the stage builder hasn't answered two emails.",
    draft_email: {
      to: "office@tidewater-staging.example",
      subject: "Your insurance certificate for Winter Lights",
      body: "Hello,\n\nWe still need your insurance certificate before your crew can come on site. Could you send it today?\n\nThank you",
    },
  },
  {
    id: "2",
    eventId: "101",
    title: "Power plan signed off",
    description: "By the venue's electrician.",
    due_offset_days: -5,
    signal: { id: 1, summary: "“Power plan approved, no changes” in an email from the venue's electrician" },
  },
  {
    id: "3",
    eventId: "101",
    title: "First-aid cover confirmed",
    description: "Two first-aiders from doors to close.",
    due_offset_days: -4,
    draft_email: {
      to: "rota@harbour-firstaid.example",
      subject: "First-aiders for Winter Lights",
      body: "Hello,\n\nCan you confirm two first-aiders for our opening night?\n\nThank you",
    },
  },
  {
    id: "4",
    eventId: "101",
    title: "Noise limits agreed with the neighbours",
    due_offset_days: -14,
    status: "complete",
  },
]);

export function addOperationsTaskRoutes(api: Api): void {
  const { world } = api;
  // A completed task has nothing left to escalate and no signal left to confirm.
  const settled = { escalation_reason: null, signal: null };
  const { addAction } = addCollection(api, {
    path: "operations-tasks",
    kind: "operations_task",
    section: "autopilot",
    table: operationsTasks,
    readers: "event.autopilot",
    writers: "event.actOnAutopilot",
    only: ["list", "read", "change"],
    fields,
    // The smallest offset comes first: the rows below stand as -14, -10, -5, -4. A row without an
    // offset sorts as 0.
    arrange: (rows) => rows.toSorted((one, other) => (one.due_offset_days ?? 0) - (other.due_offset_days ?? 0)),
  });
  // The caller names the signal that they saw. If it has gone or another has taken its place, the
  // task isn't completed on outdated grounds.
  addAction("resolve", ({ signal }, { sent }) => {
    if (!signal || signal.id !== sent.signal_id) throw new Refusal(409, "The assistant no longer thinks so");
    return { ...settled, status: "complete" };
  });
  addAction("dismiss", () => ({ escalation_reason: null }));
  // The email goes out before the draft is cleared; with no draft left, a second chase is refused.
  addAction("chase", ({ draft_email, eventId }) => {
    if (!draft_email) throw new Refusal(409, "There is no draft to send");
    const { to, subject, body: text } = draft_email;
    sendEventEmail(world, eventId, { to, subject, text });
    return { chased_at: toIso(world.now()), draft_email: null, escalation_reason: null };
  });
}
