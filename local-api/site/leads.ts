// Whom exhibitors' booth staff have met at their stands.
import { links, stopLink } from "../portals/links.ts";
import { noText, workspaceTable } from "../workspace/collection.ts";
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

/** Their scanner stops with them. */
export function removeBoothStaff(world: World, { id, desk_link_id }: { id: string; desk_link_id: number }): void {
  const isTheirs = ({ kind, subjectId }: { kind: string; subjectId: string }) =>
    kind === "desk" && subjectId === String(desk_link_id);
  for (const link of links(world).all(isTheirs)) stopLink(world, link);
  boothStaff(world).remove(id);
}
