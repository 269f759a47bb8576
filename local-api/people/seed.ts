import type { Seed } from "../workspace/collection.ts";
import type { crewFields } from "./crew.ts";
import type { volunteerFields } from "./volunteers.ts";

export const seedCrew: Seed<typeof crewFields> = () => [];
export const seedVolunteers: Seed<typeof volunteerFields> = () => [];
