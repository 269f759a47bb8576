import type { Seed } from "../workspace/collection.ts";
import type { accommodationFields } from "./accommodations.ts";

export const seedAccommodations: Seed<typeof accommodationFields> = () => [];
