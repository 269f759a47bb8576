/*
 * Puts the drawer behind a dynamic import, so importing it from here doesn't pull in its code.
 */
import { whenWanted } from "@/kernel/when-wanted";

export const FanStoryDrawer = whenWanted(async () => (await import("./FanStoryDrawer")).FanStoryDrawer);
