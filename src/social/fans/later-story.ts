/*
 * Loads the story drawer by dynamic import, when `whenWanted` calls for it.
 */
import { whenWanted } from "@/kernel/when-wanted";

export type { FanPreview } from "./FanStoryDrawer";

export const FanStoryDrawer = whenWanted(async () => (await import("./FanStoryDrawer")).FanStoryDrawer);
