import { artists } from "../artists/artists.ts";
import { programmingItems } from "../artists/programme.ts";
import { HOUR, MINUTE } from "../clock.ts";
import { fromApiTime, toApiTime } from "../times.ts";
import { noNumber, noText, workspaceTable, type Seed } from "../workspace/collection.ts";

/** One timed moment of a show day. All its times are by the clock on the wall there. */
export const cueFields = {
  day_date: "",
  /** Null for the whole site. */
  stage_id: noNumber,
  starts_at: "",
  /** 0 for a moment without length. */
  duration_minutes: 0,
  title: "",
  /** "doors", "changeover", "set", "announcement", "curfew", "load_in" or another word. */
  kind: "set",
  /** "planned", "standby", "live", "done" or "skipped". */
  status: "planned",
  department_keys: [] as string[],
  programming_item_id: noNumber,
  talent_booking_id: noNumber,
  /** When it was called, and when it was over. */
  actual_start: noText,
  actual_finish: noText,
};

const LATE_MINUTES = [0, 2, 4, 1, 7];

/** The sets of the winter night, planned; and those of the festival, which ran a little late. */
const seedCues: Seed<typeof cueFields> = (world) =>
  programmingItems(world)
    .all(({ title }) => !title)
    .map(({ id, eventId, venue_id, start_at, end_at, participants: [act] }, index) => {
      const [start, end] = [start_at, end_at ?? ""].map(fromApiTime) as [number, number];
      const late = LATE_MINUTES[index % LATE_MINUTES.length]! * MINUTE;
      return {
        id,
        eventId,
        // A set after midnight belongs to the night before.
        day_date: toApiTime(start - 6 * HOUR).slice(0, 10),
        stage_id: venue_id,
        starts_at: start_at,
        duration_minutes: (end - start) / MINUTE,
        title: artists(world).find(act?.talent_booking_id)?.display_name ?? "",
        department_keys: ["stage", "sound"],
        programming_item_id: Number(id),
        talent_booking_id: act?.talent_booking_id ?? null,
        ...(eventId === "108" && {
          status: "done",
          actual_start: toApiTime(start + late),
          actual_finish: toApiTime(end + late),
        }),
      };
    });

export const cues = workspaceTable(cueFields, seedCues);
