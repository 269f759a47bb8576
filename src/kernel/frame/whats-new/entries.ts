// All release notes in one module: load it lazily.
import { byName, type WhatsNewEntry } from "./releases";

export const entries = byName(import.meta.glob<WhatsNewEntry>("../../../../whats-new/*.json", { eager: true, import: "default" }));
