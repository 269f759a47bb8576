import type { ComponentType } from "react";
import { lazyPart } from "@/kit/lazy-part";
import type { Site } from "../sites/site-records";

/** The editor's sections, in the order of its rail. Their names are at `editor.shell.rail`. */
export const BUILDER_SECTIONS = [
  "pages",
  "content",
  "media",
  "design",
  "events",
  "ideas",
  "languages",
  "forms",
  "visitors",
  "domains",
  "history",
  "settings",
] as const;
export type BuilderSection = (typeof BUILDER_SECTIONS)[number];

/** What `goTo` asks a section to open. */
export interface BuilderPlace {
  pageId?: string;
  blockId?: string;
  collectionId?: string;
  itemId?: string;
}

export interface PanelProps {
  brandId: string;
  site: Site;
  /** Called whenever the panel starts or ceases to hold unsaved changes: leaving it asks first. */
  onUnsaved: (isUnsaved: boolean) => void;
  /** Called around a save during which the panel can't be left. */
  onBusy: (isBusy: boolean) => void;
  /** Opens a section, once the user agrees to lose what is unsaved. */
  goTo: (section: BuilderSection, place?: BuilderPlace) => void;
  /** Where `goTo` has led, for as long as the section stays open. */
  place?: BuilderPlace;
}

/** The panel of each section. */
export const PANELS: Record<BuilderSection, ComponentType<PanelProps>> = {
  pages: lazyPart(async () => (await import("./PagesPanel")).PagesPanel),
  content: lazyPart(async () => (await import("../content/ContentPanel")).ContentPanel),
  media: lazyPart(async () => (await import("../content/MediaPanel")).MediaPanel),
  design: lazyPart(async () => (await import("../design/DesignPanel")).DesignPanel),
  events: lazyPart(async () => (await import("../events/SiteEventsPanel")).SiteEventsPanel),
  ideas: lazyPart(async () => (await import("../ideas/IdeasPanel")).IdeasPanel),
  languages: lazyPart(async () => (await import("../languages/LanguagesPanel")).LanguagesPanel),
  forms: lazyPart(async () => (await import("../replies/RepliesPanel")).RepliesPanel),
  visitors: lazyPart(async () => (await import("../publishing/VisitorsPanel")).VisitorsPanel),
  domains: lazyPart(async () => (await import("../settings/DomainsPanel")).DomainsPanel),
  history: lazyPart(async () => (await import("../publishing/PublishHistoryPanel")).PublishHistoryPanel),
  settings: lazyPart(async () => (await import("../settings/SiteSettingsPanel")).SiteSettingsPanel),
};
