// Whom exhibitors' booth staff have met at their stands.
import { links, stopLink } from "../portals/links.ts";
import { whenChanged } from "../workspace/changes.ts";
import { amend, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { seedBoothStaff, seedLeads } from "./seed-leads.ts";

/** Each one's scanner is a desk link. */
export const boothStaffFields = { exhibitor_id: 0, desk_link_id: 0, name: "", email: "" };
export const boothStaff = workspaceTable(boothStaffFields, seedBoothStaff);

export const leadFields = {
  exhibitor_id: 0,
  staff_id: 0,
  name: noText,
  company: noText,
  job_title: noText,
  email: noText,
  phone: noText,
  /** "allowed", "declined" or "withdrawn". */
  contact: "allowed",
  rating: noText,
  notes: noText,
  captured_at: "",
  /** What came of it: follow-up emails, and whether they have signed up. */
  emails_sent: 0,
  has_registered: false,
};
export const leads = workspaceTable(leadFields, seedLeads);
export type LeadRow = WorkspaceRow & typeof leadFields;

/** Each of an exhibitor's staff has a lead of their own for a visitor whom several have met. */
export const leadsOfVisitor = (world: World, { exhibitor_id, email, name }: Partial<LeadRow>): LeadRow[] =>
  leads(world).all((each) => each.exhibitor_id === exhibitor_id && each.email === email && each.name === name);

/** Whoever says no to one of them says it to the exhibitor. */
whenChanged<LeadRow>("lead", (world, { before, after }) => {
  if (!after || after.contact === "allowed" || after.contact === before?.contact) return;
  for (const other of leadsOfVisitor(world, after))
    if (other.contact === "allowed") amend<LeadRow>(world, "lead", other, { contact: after.contact });
});

/** Their scanner stops with them. */
export function removeBoothStaff(world: World, { id, desk_link_id }: { id: string; desk_link_id: number }): void {
  const isTheirs = ({ kind, subjectId }: { kind: string; subjectId: string }) =>
    kind === "desk" && subjectId === String(desk_link_id);
  for (const link of links(world).all(isTheirs)) stopLink(world, link);
  boothStaff(world).remove(id);
}
