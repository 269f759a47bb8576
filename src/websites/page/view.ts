import type { ReactNode } from "react";
import type { Site, SiteBlock, SiteCollection, SiteCollectionItem, SiteEvent, SitePage } from "../sites/site-records";
import type { SiteThemeTokens } from "./theme-tokens";

/** Undefined while it loads. */
export type Loaded<Value> = Value | "failed" | undefined;

/** What the sections show beside their own content. Only what a page needs has to be there. */
export interface SiteData {
  collections: Record<string, Loaded<{ collection: SiteCollection; items: SiteCollectionItem[] }>>;
  /** The events that the site lists. */
  events?: Loaded<SiteEvent[]>;
  /** Of an event's website: the event, its published line-up and its sponsors. */
  event?: { id: string; slug: string; startsAt: string; endsAt: string; timezone: string };
  lineup?: Loaded<EventLineup | null>;
  sponsors?: Loaded<{ id: string; sponsorName: string; logoUrl: string; websiteUrl: string }[]>;
  /** Places whose rooms the event sells. Only visitors see them. */
  stays?: {
    id: string;
    name: string;
    address: string;
    priceFrom: number | null;
    isSoldOut: boolean;
    currency: string;
  }[];
}

export interface EventLineup {
  sets: { key: string; startsAt: string; title: string; stageName: string }[];
  performers: { key: string; name: string; imageUrl: string }[];
}

export interface SitePageViewProps {
  site: Pick<Site, "name" | "settings" | "homePageId">;
  pages: SitePage[];
  page: SitePage | undefined;
  /** The page's sections, in their order. */
  blocks: SiteBlock[];
  tokens: SiteThemeTokens;
  data: SiteData;
  locale: string;
  /** The texts below `editor` in the website builder's catalogue. */
  t: (key: string, values?: Record<string, string | number>) => string;
  /** Makes HTML that users have written safe. */
  cleanHtml: (html: string) => string;
  /** Where a page, an entry or an event's tickets open. Without it, as in the editor, nothing leads away. */
  links?: SiteLinks;
  /** For the editor: sections can be empty, and their texts are edited in place. */
  editing?: SiteEditing;
  /** In place of the sections, such as an entry's page. */
  children?: ReactNode;
}

export interface SiteLinks {
  /** Where an address leads that somebody has typed, as the site may be in another language here. */
  toAddress: (typed: string) => string;
  toPage: (page: SitePage) => string;
  toEntry: (collection: SiteCollection, item: SiteCollectionItem) => string | undefined;
  toTickets: (eventId: string) => string;
  /** The event's checkout, drawn inside the page. */
  toCheckout: (eventId: string) => string;
  /** Where a form's replies go. */
  toForm: (block: SiteBlock) => string;
  languages?: { locale: string; name: string; href: string }[];
  /** The address's query, for lists that go on and months that are turned. */
  query: Record<string, string>;
}

export interface SiteEditing {
  /** The section whose empty texts are offered too. The others look as they will for visitors. */
  selectedId?: string;
  isSaving: (block: SiteBlock) => boolean;
  /** Leads to where the event's line-up is published. */
  lineupLink: ReactNode;
  saveText: (block: SiteBlock, key: string, text: string) => void;
  /** Draws what the editor has around each section. */
  wrap: (block: SiteBlock, section: ReactNode, index: number) => ReactNode;
}
