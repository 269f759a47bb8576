import { byName, type ReleaseOutline } from "./releases";

/** Enough of every release note to count the unread ones. */
export const outlines = byName(import.meta.glob<ReleaseOutline>("../../../../whats-new/*.json", { eager: true, import: "default", query: "?outline" }));
