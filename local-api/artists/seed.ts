import type { Seed } from "../workspace/collection.ts";
import type { artistFields } from "./artists.ts";
import type { documentFields, documentFilingFields } from "./documents.ts";
import type { eventDayFields, programmingItemFields } from "./programme.ts";
import type { stageFields } from "./stages.ts";

export const seedArtists: Seed<typeof artistFields> = () => [];
export const seedStages: Seed<typeof stageFields> = () => [];
export const seedEventDays: Seed<typeof eventDayFields> = () => [];
export const seedProgrammingItems: Seed<typeof programmingItemFields> = () => [];
export const seedDocuments: Seed<typeof documentFields> = () => [];
export const seedDocumentFilings: Seed<typeof documentFilingFields> = () => [];
