import { table } from "../table.ts";
import type { World } from "../world.ts";

/** What a brand knows of somebody beyond one event: they have another row at each. */
export interface ProfileRow {
  id: string;
  skills: string[];
  /** They have shown that they are as old as this. */
  minimum_age: number | null;
  version: number;
}

const profiles = table<ProfileRow>(() => [
  { id: "10 yusuf@lanternhall.example", skills: ["Forklift licence"], minimum_age: 18, version: 1 },
]);

/** `key` is the person's email, or else the name of their row. */
export function profileOf(world: World, brandId: string, key: string): ProfileRow {
  const id = `${brandId} ${key.toLowerCase()}`;
  return profiles(world).find(id) ?? profiles(world).add({ id, skills: [], minimum_age: null, version: 1 });
}
