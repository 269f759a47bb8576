/*
 * Lays down what a new volunteer's row starts from and makes the workspace table, filled from the
 * seed, that holds the rows.
 */
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedVolunteers } from "./seed.ts";

/**
 * Spread these first when entering a row, so that what is known overrides them.
 */
export const volunteerFields = {
  full_name: "",
  role: noText,
  /** "applied", "shortlisted", "waitlisted", "confirmed", "declined", "withdrew", "completed" or "no_show". */
  status: "applied",
  email: noText,
  phone: noText,
  compensation_kind: "experience_only",
  shifts_planned_count: 0,
  shifts_completed_count: 0,
  hours_total: noNumber,
  tshirt_size: noText,
  dietary_restrictions: noText,
  emergency_contact_name: noText,
  emergency_contact_phone: noText,
};

export const volunteers = workspaceTable(volunteerFields, seedVolunteers);
