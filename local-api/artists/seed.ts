import { toApiDay } from "../times.ts";
import { seededDay } from "../seed.ts";
import type { Seed } from "../workspace/collection.ts";
import type { artistFields } from "./artists.ts";
import type { documentFields, documentFilingFields } from "./documents.ts";
import type { eventDayFields, programmingItemFields } from "./programme.ts";
import { ACTS, SEEDED_STAGES, setsOf } from "./seed-line-up.ts";
import type { stageFields } from "./stages.ts";

export const seedArtists: Seed<typeof artistFields> = () => ACTS;
export const seedStages: Seed<typeof stageFields> = () => SEEDED_STAGES;
export const seedProgrammingItems: Seed<typeof programmingItemFields> = setsOf;

/** Event 101 is being built from today on. The festival's first two nights last until two. */
export const seedEventDays: Seed<typeof eventDayFields> = (world) => {
  const day = (eventId: string, days: number, start_time: string, end_time: string, day_kind = "show") => {
    const date = toApiDay(seededDay(world, eventId, days));
    return { id: `${eventId}${days + 10}`, eventId, date, start_time, end_time, day_kind };
  };
  return [
    ...[-9, -8, -7, -6, -5, -4, -3, -2, -1].map((days) => day("101", days, "08:00", "20:00", "build")),
    day("101", 0, "18:00", "23:00"),
    day("108", 0, "12:00", "02:00"),
    day("108", 1, "12:00", "02:00"),
    day("108", 2, "12:00", "00:00"),
  ];
};

export const seedDocuments: Seed<typeof documentFields> = () => [];
export const seedDocumentFilings: Seed<typeof documentFilingFields> = () => [];
