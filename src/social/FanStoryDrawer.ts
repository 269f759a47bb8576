/*
 * Loads the drawer's module through a dynamic import; the type costs nothing at runtime.
 */
import { whenWanted } from "@/kernel/when-wanted";

export type { FanPreview } from "./fans/FanStoryDrawer";

export const FanStoryDrawer = whenWanted(async () => (await import("./fans/FanStoryDrawer")).FanStoryDrawer);
