/*
 * Works out the sheet for one day of a department, an act or a stage from the event's programme,
 * room bookings and people. daySheetOf first makes sure that the subject belongs to the event,
 * then picks cues and rooms with tests that depend on the kind of sheet. Contacts and late stages
 * follow from the cues it picked, so those must come first. performerFacts adds set times, hotel
 * and catering to an act's sheet.
 */
import { Refusal } from "../../answers.ts";
import { artists } from "../../artists/artists.ts";
import { eventDayOf } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import type { EventRow, World } from "../../world.ts";
import { accommodations } from "../../travel/accommodations.ts";
import { actsOf, concernsStage, endOf, programmeOn, showCue, type CueRow } from "../cues.ts";
import { departmentMembers, departments } from "../departments.ts";
import { personOf } from "../person.ts";
import { dressingRooms, roomBookings, showRoomBooking } from "./dressing-rooms.ts";
import { timingOf } from "./timing.ts";
import { placeOfCue, stageName } from "./whole-stay.ts";

export interface SheetScope {
  kind: "department" | "performer" | "stage";
  id: number;
  day: string;
}

/** For everybody on site. */
const COMMON = new Set(["doors", "curfew"]);

export const departmentsOf = (world: World, eventId: string) =>
  departments(world)
    .all((row) => row.eventId === eventId)
    .map(({ id, key, name, is_default_name, colour }) => ({ id: Number(id), key, name, is_default_name, colour }));

export const membersOf = (world: World, departmentId: number) =>
  departmentMembers(world)
    .all(({ department_id }) => department_id === departmentId)
    .map((member) => ({ ...personOf(world, member), is_lead: member.is_lead }));

/** The day of a team, an act or a stage, and nothing else; without contacts it tells no phone numbers or addresses. */
export function daySheetOf(world: World, event: EventRow, { kind, id, day }: SheetScope, withContacts: boolean) {
  const table = { department: departments, performer: artists, stage: stages }[kind];
  const subject = table(world).find(id);
  // An unknown id leaves the subject undefined, which differs from event.id too, so a missing
  // subject and one of another event get the same 404.
  if (subject?.eventId !== event.id) throw new Refusal(404, "This day sheet doesn't exist any more");
  const teams = departmentsOf(world, event.id);
  // Set on a department's sheet only; the tests for cues and rooms and the choice of contacts all
  // branch on it.
  const team = kind === "department" ? teams.find((each) => each.id === id) : undefined;

  // An act sees the cues it takes part in, and also doors and curfew as long as these belong to no
  // stage.
  const isOfSheet = (cue: CueRow) =>
    team
      ? cue.department_keys.includes(team.key)
      : kind === "stage"
        ? concernsStage(cue, id)
        : actsOf(world, cue).includes(id) || (cue.stage_id === null && COMMON.has(cue.kind));
  const ofDay = programmeOn(world, event.id, day).filter(isOfSheet);
  const stageIds = new Set(ofDay.map(({ stage_id }) => stage_id));

  // Hospitality sees the rooms of the whole event, other departments see none. A stage's sheet
  // leaves out rooms that the site shares, since their stage_id is null.
  const isForSheet = ({ room_id, talent_booking_id }: { room_id: number; talent_booking_id: number | null }) =>
    team
      ? team.key === "hospitality"
      : kind === "stage"
        ? dressingRooms(world).find(room_id)?.stage_id === id
        : talent_booking_id === id;
  // A booking counts towards the event day of its start, so one that runs on past that day isn't
  // listed again on the next.
  const rooms = roomBookings(world).all(
    (booking) =>
      booking.eventId === event.id && eventDayOf(world, event.id, booking.starts_at) === day && isForSheet(booking),
  );
  const leads = (keys: Set<string>) =>
    teams.filter(({ key }) => keys.has(key)).flatMap((each) => membersOf(world, each.id).filter((one) => one.is_lead));
  // A department lists all its members. An act or a stage gets just the leads of the departments
  // named in its cues, so a day without cues has no contacts.
  const contacts = team ? membersOf(world, team.id) : leads(new Set(ofDay.flatMap((cue) => cue.department_keys)));

  return {
    kind,
    scope_id: id,
    name: "display_name" in subject ? subject.display_name : subject.name,
    department: team ?? null,
    day_date: day,
    cues: ofDay.map(showCue),
    stages: stages(world)
      .all((stage) => stage.eventId === event.id)
      .map(({ id: stageId, name, color }) => ({ id: Number(stageId), name, colour: color })),
    departments: teams,
    running_late: timingOf(world, event, day, true)
      // After a set that was over early, the next one still begins at its time.
      .stages.filter(({ stage_id, lateness_minutes }) => stageIds.has(stage_id) && lateness_minutes > 0)
      .map(({ stage_id, lateness_minutes }) => ({
        stage_id,
        stage_name: stageName(world, stage_id),
        lateness_minutes,
      })),
    dressing_rooms: rooms.map((booking) => showRoomBooking(world, booking)),
    contacts: withContacts ? contacts : [],
    ...(kind === "performer" && performerFacts(world, id, ofDay, withContacts)),
  };
}

function performerFacts(world: World, id: number, ofDay: CueRow[], withContacts: boolean) {
  const act = artists(world).find(id)!;
  // A skipped set doesn't count. Without another one the start, end and stage name are null.
  const set = ofDay.find((cue) => cue.kind === "set" && cue.status !== "skipped" && actsOf(world, cue).includes(id));
  const hotel = accommodations(world).find(act.accommodation_id ?? "");
  const [hospitality] = departmentsOf(world, act.eventId).filter(({ key }) => key === "hospitality");
  const contact = hospitality && membersOf(world, hospitality.id).find(({ is_lead }) => is_lead);
  return {
    set_starts_at: set?.starts_at ?? null,
    set_ends_at: set ? endOf(set) : null,
    stage_name: set ? placeOfCue(world, set) : null,
    hotel: hotel ? { name: hotel.name, address: hotel.address } : null,
    contact: contact ? { name: contact.name, phone: withContacts ? contact.phone : null } : null,
    party_size: act.travel_party_size,
    guest_list_count: act.guest_list_count,
    hospitality_notes:
      act.catering_requirements.map(({ quantity, item }) => `${quantity} × ${item}`).join(", ") || null,
  };
}
