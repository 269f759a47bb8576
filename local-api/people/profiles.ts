import { table } from "../table.ts";
import { whenChanged } from "../workspace/changes.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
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

const idOf = (brandId: string, key: string) => `${brandId} ${key.toLowerCase()}`;

/** `key` is the person's email, or else the name of their row. */
export function profileOf(world: World, brandId: string, key: string): ProfileRow {
  const id = idOf(brandId, key);
  return profiles(world).find(id) ?? profiles(world).add({ id, skills: [], minimum_age: null, version: 1 });
}

/** Under a corrected address, somebody still has the skills that the brand knows of. */
for (const kind of ["crew", "volunteer"])
  whenChanged<WorkspaceRow & { email: string | null }>(kind, (world, { before, after }) => {
    const brandId = world.events.find(after?.eventId)?.ownerId;
    if (!brandId || !before?.email || !after?.email || before.email === after.email) return;
    const known = profiles(world).find(idOf(brandId, before.email));
    const id = idOf(brandId, after.email);
    if (known && !profiles(world).find(id)) profiles(world).add({ ...structuredClone(known), id });
  });
