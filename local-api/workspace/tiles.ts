import type { SectionKey } from "../../src/workspace/sections.ts";
import type { World } from "../world.ts";

/** How a section stands. It leaves out what it has no such thing as. */
interface TileCount {
  /** Its records. */
  count?: number;
  done?: number;
  total?: number;
  needsAttention?: number;
  /** What the tile says of the count, where that isn't how many were added: "tasks.open". */
  words?: string;
}

type CountTile = (world: World, eventId: string) => TileCount;

const tiles = new Map<SectionKey, CountTile>();

/** Counts a section for the tiles of the overview, in place of how it was counted before. */
export function addTile(key: SectionKey, count: CountTile): void {
  tiles.set(key, count);
}

// The sections that have words of their own; the others share the general ones.
const OWN_WORDS: Record<string, SectionKey[]> = {
  attention: ["tasks", "advancing", "run_of_show", "day_sheets", "show_day", "rota", "incidents", "risks"],
  progress: ["advancing", "run_of_show", "day_sheets", "show_day", "rota", "incidents", "risks"],
  count: ["artists", "stages", "documents"],
};

function headlineOf(key: SectionKey, { count, done = 0, total, needsAttention, words }: TileCount) {
  const say = (word: string, params: object) => ({
    key: `tiles.${OWN_WORDS[word]?.includes(key) ? key : "generic"}.${word}`,
    params,
  });
  if (needsAttention) return say("attention", { count: needsAttention });
  if (total) return say("progress", { done, total });
  if (words) return { key: `tiles.${words}`, params: { count } };
  return count ? say("count", { count }) : say("empty", {});
}

export const tilesOf = (world: World, eventId: string) =>
  Object.fromEntries(
    [...tiles].map(([key, countTile]) => {
      const tile = countTile(world, eventId);
      const { count = null, done = null, total = null, needsAttention = 0 } = tile;
      const headline = headlineOf(key, tile);
      return [key, { count, done, total, needs_attention: needsAttention, headline }];
    }),
  );
