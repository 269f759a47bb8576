/*
 * Builds the booth staff of three exhibitors and the leads that they met. A lead names its staff
 * member by number, and that number also picks the event and exhibitor from STANDS, so the staff
 * rows and STANDS must keep the same order.
 */
import { HOUR } from "../clock.ts";
import { slugOf } from "../names.ts";
import { seededDay } from "../seed.ts";
import { toIso } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { boothStaffFields, leadFields } from "./leads.ts";

/**
 * Event and exhibitor here must agree with the entry at the same position in STANDS.
 */
export const seedBoothStaff: Seed<typeof boothStaffFields> = () => [
  {
    id: "1",
    eventId: "108",
    exhibitor_id: 1,
    desk_link_id: 11,
    name: "Hugh Dale",
    email: "hugh@quayside-brewing.example",
  },
  {
    id: "2",
    eventId: "108",
    exhibitor_id: 4,
    desk_link_id: 12,
    name: "Marta Lis",
    email: "marta@fennel-audio.example",
  },
  { id: "3", eventId: "101", exhibitor_id: 7, desk_link_id: 13, name: "Rolf Aune", email: "rolf@fennel-audio.example" },
];

/**
 * The first number is a staff id and counts from 1. A missing note becomes null.
 */
const LEADS: [
  staff: number,
  name: string,
  company: string,
  job: string,
  rating: string,
  contact: string,
  note?: string,
][] = [
  [1, "Petra Novak", "Hop Yard Inns", "Buyer", "Hot", "allowed", "Wants a trade price for 20 kegs"],
  [1, "Jamal Wright", "The Cellar Bar", "Manager", "Warm", "allowed"],
  [1, "Iona Sharp", "Kendal Taverns", "Owner", "Cold", "declined"],
  [2, "Luca Moretti", "Riverside Sessions", "Sound engineer", "Hot", "allowed", "Send the line array's data sheet"],
  [2, "Amina Yusuf", "Tidewater Theatre", "Technical manager", "Warm", "allowed"],
  [3, "Nora Feld", "Paper Moon Records", "Studio manager", "Hot", "allowed", "Listened to the small monitors twice"],
  [3, "Tunde Ajayi", "Riverside Sessions", "Sound engineer", "Warm", "allowed"],
  [3, "Greta Holm", "Balcony Bar", "Owner", "Cold", "declined"],
];
/** By the staff who met them. */
const STANDS = [
  { eventId: "108", exhibitor_id: 1 },
  { eventId: "108", exhibitor_id: 4 },
  { eventId: "101", exhibitor_id: 7 },
];

/**
 * Staff 3 works at event 101, so those leads, at indexes 5 to 7, date from 5 to 7 hours before the
 * world's start. The others fall on day 1 of event 108, from hour 13 to hour 17. One email counts
 * as sent for indexes 0, 2 and 4; staff 3's leads have none.
 */
export const seedLeads: Seed<typeof leadFields> = (world) =>
  LEADS.map(([staff_id, name, company, job_title, rating, contact, notes = null], index) => ({
    id: String(index + 1),
    ...STANDS[staff_id - 1]!,
    staff_id,
    name,
    company,
    job_title,
    rating,
    contact,
    notes,
    email: `${slugOf(name).split("-")[0]}@${slugOf(company)}.example`,
    phone: `+44 7700 9005${String(index).padStart(2, "0")}`,
    captured_at: toIso(
      staff_id === 3 ? +world.startedAt - index * HOUR : seededDay(world, "108", 1) + (13 + index) * HOUR,
    ),
    emails_sent: index % 2 || staff_id === 3 ? 0 : 1,
    has_registered: index === 0,
  }));
