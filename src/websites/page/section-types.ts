/*
 * Holds the table of the sections that a page can have: for each type its group, the fields and
 * lists that can be edited, and the component that draws it. Most of it is put together from
 * shared field objects and from templates for collections, event lists and forms. `sectionTypeOf`
 * looks a stored type up in the table, and `collectionsFor` uses the result to pick the
 * collections on offer. A section's key in the table is the type stored with a block, and
 * `CollectionSection` also chooses its layout by it, so renaming a key affects both.
 */
import type { ReactNode } from "react";
import { ENTRY_LIMIT, PAGE_SIZE, type BlockContent, type BlockFieldDef } from "./block-fields";
import type { CollectionType } from "./collection-types";
import { ROW_LIST_BLOCKS, type RowListSchema } from "./row-lists";
import type { SectionProps } from "./section";
import { Concierge, Gallery, Hero, ImageSection, TextSection } from "./sections/basics";
import { CollectionSection } from "./sections/collections";
import {
  Checkout,
  Countdown,
  EventCalendar,
  EventLineup,
  EventList,
  EventSponsors,
  SingleEvent,
} from "./sections/events";
import { FormSection } from "./sections/forms";
import { Accordion, Columns, LogoMarquee, PricingTable, StatsCounter, Tabs, VenueInfo } from "./sections/rows";
import { TravelBlockPreview } from "./sections/travel";

/**
 * The order counts: a test compares it with that of the groups in the English texts. The list also
 * gives `SectionType` its permitted groups.
 */
export const SECTION_GROUPS = ["basics", "events", "people", "stories", "visit", "forms"] as const;

/** One kind of section. Its name is at `editor.sections.names`, that of its group at `editor.sections.groups`. */
export interface SectionType {
  group: (typeof SECTION_GROUPS)[number];
  /**
   * Renderers read fields by their keys, as `Hero` does with `url`, so a key can't change here
   * alone: the renderer and the content already stored use it too.
   */
  fields: BlockFieldDef[];
  /** A list of rows in its content. */
  rows?: RowListSchema;
  /** A list of pictures in its content, at `images`. */
  hasGallery?: boolean;
  /** It asks visitors questions. */
  isForm?: boolean;
  /** It shows the entries of a collection: of this type, or of any. */
  collection?: CollectionType | "any";
  /** The type of collection that suits it best, where it takes any. */
  suits?: CollectionType;
  /** It can show a list of events sold elsewhere beside the site's own. */
  isEventList?: boolean;
  /** Only an event's website has what it shows. */
  isForEvents?: boolean;
  firstContent?: BlockContent;
  /**
   * Several types can share one. `CollectionSection` then tells them apart by the block's type,
   * while the types of `eventList` pass the same component and the same fields.
   */
  Renderer: (props: SectionProps) => ReactNode;
}

/**
 * `key` is the name in the content and `labelKey` the one below `blockEditor.fields`. They are the
 * same unless given, so `caption` needs no label but `page_size` names `pageSize`. What is in
 * `more` goes last and wins over the rest.
 */
const field = (key: string, type: BlockFieldDef["type"], labelKey = key, more?: Partial<BlockFieldDef>) => ({
  key,
  type,
  labelKey,
  ...more,
});

/**
 * This field and those below are single objects that many sections share, so a change to one
 * reaches all of them. A section that needs its own variant makes a copy, as `image` does with
 * `picture`. `SectionHead` finds the first three by exactly these keys.
 */
const heading = field("heading", "text");
const subheading = field("subheading", "textarea");
const description = field("description", "textarea");
const submitLabel = field("submitLabel", "text");
/**
 * Stored as `url`, though its label is that of `imageUrl`: `Hero` and `ImageSection` ask for
 * `url`.
 */
const picture = field("url", "image", "imageUrl", { aliases: ["imageUrl", "image_url"] });
/**
 * The two go together, as visitors see the button only when both are filled in.
 */
const button = [field("ctaLabel", "text"), field("ctaUrl", "url")];
const body = field("body", "richtext");
const intro = field("intro", "richtext");
/**
 * `CollectionSection` reads the number with the same `ENTRY_LIMIT`, so the field and the section
 * keep to one range.
 */
const limit = field("limit", "number", "limit", { range: ENTRY_LIMIT });
const event = field("event_slug", "event", "event");

/** A section for the entries of a collection. */
const entries = (group: SectionType["group"], suits: CollectionType, more?: Partial<SectionType>): SectionType => ({
  group,
  suits,
  collection: "any",
  fields: [heading, subheading, limit],
  Renderer: CollectionSection,
  ...more,
});

/**
 * One object serves `whats_on`, `event_list` and `event_list_featured`. `isEventList` makes
 * `collectionsFor` offer external events, and the limit has a range of its own, from 1 to 60,
 * instead of `ENTRY_LIMIT`.
 */
const eventList: SectionType = {
  group: "events",
  isEventList: true,
  fields: [heading, subheading, field("limit", "number", "limit", { range: { min: 1, max: 60, usual: 12 } })],
  Renderer: EventList,
};

/**
 * The template for forms. A form that adds a field has to repeat `form.fields`, because its own
 * `fields` replace the whole list instead of adding to it.
 */
const form: SectionType = {
  group: "forms",
  isForm: true,
  fields: [heading, description, submitLabel, field("success_message", "textarea", "successMessage")],
  Renderer: FormSection,
};
/**
 * Not part of `form` itself: the contact, RSVP and newsletter forms each add it at the end.
 */
const mailingList = field("mailing_list", "mailingList", "mailingList");

/** Everything that a page can consist of. */
export const SECTION_TYPES = {
  hero: { group: "basics", fields: [heading, subheading, picture, ...button], Renderer: Hero },
  text: { group: "basics", fields: [heading, body, ...button], Renderer: TextSection },
  image: {
    group: "basics",
    fields: [
      { ...picture, descriptionKey: "alt" },
      field("alt", "text", "altText"),
      field("caption", "text"),
      field("link", "url"),
    ],
    Renderer: ImageSection,
  },
  gallery: { group: "basics", fields: [heading, subheading], hasGallery: true, Renderer: Gallery },
  section_columns: {
    group: "basics",
    fields: [heading, subheading],
    rows: ROW_LIST_BLOCKS.section_columns,
    Renderer: Columns,
  },
  tabs: { group: "basics", fields: [heading, subheading], rows: ROW_LIST_BLOCKS.tabs, Renderer: Tabs },
  accordion: { group: "basics", fields: [heading, subheading], rows: ROW_LIST_BLOCKS.accordion, Renderer: Accordion },
  stats_counter: { group: "basics", fields: [heading], rows: ROW_LIST_BLOCKS.stats_counter, Renderer: StatsCounter },
  pricing_table: {
    group: "basics",
    fields: [heading, subheading],
    rows: ROW_LIST_BLOCKS.pricing_table,
    Renderer: PricingTable,
  },

  whats_on: eventList,
  event_list: eventList,
  event_list_featured: eventList,
  event_calendar: {
    group: "events",
    fields: [
      heading,
      field("view", "select", "calendarView", {
        options: [
          { value: "list", labelKey: "calendarList" },
          { value: "month", labelKey: "calendarMonth" },
        ],
      }),
      field("page_size", "number", "pageSize", { range: PAGE_SIZE }),
      field("show_filters", "toggleOn", "showFilters"),
      field("show_past", "toggleOn", "showPast"),
      field("category", "text"),
    ],
    Renderer: EventCalendar,
  },
  single_event: { group: "events", fields: [heading, event], Renderer: SingleEvent },
  checkout: { group: "events", fields: [heading, subheading, event], Renderer: Checkout },
  countdown: {
    group: "events",
    fields: [heading, field("date", "datetime", "countdownDate"), field("timezone", "timezone", "timezone")],
    Renderer: Countdown,
  },
  event_lineup: {
    group: "events",
    isForEvents: true,
    fields: [
      heading,
      field("view", "select", "lineupView", {
        options: [
          { value: "performers", labelKey: "lineupPerformers" },
          { value: "timetable", labelKey: "lineupTimetable" },
        ],
      }),
    ],
    Renderer: EventLineup,
  },
  event_sponsors: { group: "events", isForEvents: true, fields: [heading], Renderer: EventSponsors },

  lineup: entries("people", "artists"),
  artist_spotlight: entries("people", "artists"),
  speaker_grid: entries("people", "speakers"),
  session_schedule: entries("people", "sessions"),
  team_grid: entries("people", "team"),
  exhibitor_list: entries("people", "vendors"),
  sponsor_wall: entries("people", "sponsors"),

  blog_list: entries("stories", "blog_posts"),
  blog_featured: entries("stories", "blog_posts"),
  testimonials: entries("stories", "testimonials"),
  press_logos: entries("stories", "press"),
  video_gallery: entries("stories", "videos"),
  downloads: entries("stories", "custom"),
  logo_marquee: { group: "stories", fields: [heading], rows: ROW_LIST_BLOCKS.logo_marquee, Renderer: LogoMarquee },

  venue_info: {
    group: "visit",
    fields: [heading, description, field("address", "textarea", "address", { factual: true })],
    rows: ROW_LIST_BLOCKS.venue_info,
    Renderer: VenueInfo,
  },
  getting_there: {
    group: "visit",
    fields: [
      heading,
      intro,
      field("transfers", "richtext", "transfers"),
      field("entry_requirements", "richtext", "entryRequirements", { factual: true }),
      field("entry_requirements_link", "url", "entryRequirementsLink"),
      field("arrival_tip", "richtext", "arrivalTip"),
    ],
    rows: ROW_LIST_BLOCKS.getting_there,
    Renderer: TravelBlockPreview,
  },
  accommodation: {
    group: "visit",
    fields: [
      heading,
      intro,
      field("show_room_blocks", "toggleOn", "showRoomBlocks"),
      field("show_nearby_hotels", "toggleOn", "showNearbyHotels"),
    ],
    Renderer: TravelBlockPreview,
  },
  places: entries("visit", "places", { collection: "places" }),
  menu: entries("visit", "menu"),
  faq: entries("visit", "faqs"),

  contact_form: { ...form, fields: [...form.fields, mailingList] },
  rsvp_form: { ...form, fields: [...form.fields, mailingList] },
  newsletter_signup: { ...form, fields: [...form.fields, mailingList] },
  concierge: { group: "forms", fields: [heading, description, submitLabel], Renderer: Concierge },
} satisfies Record<string, SectionType>;

/**
 * `sectionTypeOf` casts to this only after `Object.hasOwn`. A plain lookup would also find what
 * every object inherits, so a stored type such as "constructor" would seem to be known.
 */
type BlockType = keyof typeof SECTION_TYPES;

/** Nothing for a type that this client doesn't know. */
export const sectionTypeOf = (blockType: string): SectionType | undefined =>
  Object.hasOwn(SECTION_TYPES, blockType) ? SECTION_TYPES[blockType as BlockType] : undefined;

/** The collections that a section can show. */
export const collectionsFor = <Collection extends { collectionType: string }>(
  blockType: string,
  collections: Collection[],
): Collection[] => {
  // An unknown type leaves both undefined. No collection's type equals that, so the result is an
  // empty list and not an error.
  const { collection, isEventList } = sectionTypeOf(blockType) ?? {};
  // An event list has no `collection` of its own in the table, so its wish is set here and goes
  // before that field.
  const wanted = isEventList ? "external_events" : collection;
  // `places` gets only collections of the type "places", `faq` gets all of them, and `hero` none.
  // `suits` isn't looked at here, so a collection that suits less well is still included.
  return collections.filter(({ collectionType }) => wanted === "any" || collectionType === wanted);
};
