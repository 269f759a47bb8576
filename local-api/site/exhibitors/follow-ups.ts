// The emails that exhibitors write to whom they have met. They wait as drafts until somebody of the exhibitor sends them.
import { Refusal } from "../../answers.ts";
import { amend, enter, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { World } from "../../world.ts";
import { exhibitors } from "../exhibitors.ts";
import { leads, leadsOfVisitor, type LeadRow } from "../leads.ts";

const fields = {
  lead_id: 0,
  subject: "",
  body: "",
  /** "draft", "sent" or "discarded". */
  status: "draft",
};
const followUps = workspaceTable(fields, () => []);
export type FollowUpRow = WorkspaceRow & typeof fields;

const FOLLOW_UP = "lead_follow_up";

/** The drafts and what was sent, with their leads, for as long as these may be contacted. */
export const followUpsOf = (world: World, exhibitorId: string) =>
  followUps(world)
    .all(({ status }) => status !== "discarded")
    .flatMap((followUp) => {
      const lead = leads(world).find(followUp.lead_id);
      return lead?.exhibitor_id === Number(exhibitorId) && lead.contact === "allowed" ? [{ followUp, lead }] : [];
    });

/** Writes to those who agreed to it and haven't heard from the exhibitor yet; answers with how many. */
export function draftFollowUps(world: World, met: LeadRow[]): number {
  const hasHeard = ({ id, emails_sent }: LeadRow) =>
    emails_sent || followUps(world).all(({ lead_id, status }) => lead_id === Number(id) && status === "draft").length;
  let drafted = 0;
  for (const lead of met) {
    const { id, eventId, exhibitor_id, name, contact, email } = lead;
    if (contact !== "allowed" || !email || leadsOfVisitor(world, lead).some(hasHeard)) continue;
    drafted += 1;
    const company = exhibitors(world).find(exhibitor_id)?.company_name ?? "";
    const event = world.events.find(eventId)?.displayName ?? "";
    const text = `it was good to meet you at our stand at ${event}. Shall we talk this week?`;
    const body = `Hello ${name?.split(" ")[0] ?? ""},\n\n${text}\n\n${company}`.replace("Hello ,", "Hello,");
    const values = { ...fields, lead_id: Number(id), subject: `Good to meet you at ${event}`, body };
    enter(world, FOLLOW_UP, followUps, { ...values, eventId });
  }
  return drafted;
}

export const changeFollowUp = (world: World, row: FollowUpRow, values: Partial<FollowUpRow>): void =>
  amend<FollowUpRow>(world, FOLLOW_UP, row, values);

export function sendFollowUp(world: World, row: FollowUpRow): void {
  const lead = leads(world).find(row.lead_id);
  if (lead?.contact !== "allowed" || !lead.email)
    throw new Refusal(409, "They may no longer be contacted", { code: "contact_refused" });
  const from = exhibitors(world).find(lead.exhibitor_id)?.company_name;
  sendEventEmail(world, row.eventId, { to: lead.email, from, subject: row.subject, text: row.body });
  changeFollowUp(world, row, { status: "sent" });
  amend(world, "lead", lead, { emails_sent: lead.emails_sent + 1 });
}
