// All release notes in one module: load it lazily.
import type { WhatsNewEntry } from "./releases";

const documents = import.meta.glob<WhatsNewEntry>("../../../../whats-new/*.json", { eager: true, import: "default" });

export const entries = Object.fromEntries(Object.entries(documents).map(([path, entry]) => [path.replace(/^.*\/|\.json$/g, ""), entry]));
