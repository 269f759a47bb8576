/*
 * Declares the built-in event templates as data and looks templates up by id. Each entry names its
 * questions, starting times and any fixed rows, and the `template` helper adds empty row lists and
 * the text keys derived from the id. The finished list is built once, when the module loads, and
 * is then only read. Prices and counts are not settled here: applyEventTemplate works them out
 * from the answers. Where the ticket rows of an option carry a capacityShare, the shares add up to
 * one, so at a capacity of 120 the comedy night's 0.2 and 0.8 come to 24 and 96.
 */
import { days, extras, figures, row, seating, strategy, structures } from "./questions";
import type { EventTemplate } from "./template";

/**
 * What an entry has to state itself; the row lists may be left out. The helper below spreads the
 * entry after its defaults, so a list given here replaces the empty one, as the gala's tables do.
 * Leave a list out rather than setting it to undefined, which would also replace the default and
 * break code that spreads it. Text keys can't be given here because they follow from the id: a new
 * entry needs a title, a tagline and two highlights in the catalogue of texts, and renaming an id
 * means moving them. The tagline also serves as the description.
 */
type Entry = Pick<EventTemplate, "id" | "eventType" | "icon" | "recommendKeywords" | "base" | "questions"> &
  Partial<Pick<EventTemplate, "tickets" | "tables" | "addons">>;

/** The texts of a template stand in the catalogue under its id. */
const template = (entry: Entry): EventTemplate => ({
  tickets: [],
  tables: [],
  addons: [],
  titleKey: `wizard.templates.${entry.id}.title`,
  taglineKey: `wizard.templates.${entry.id}.tagline`,
  descriptionKey: `wizard.templates.${entry.id}.tagline`,
  highlightKeys: ["first", "second"].map((line) => `wizard.templates.${entry.id}.highlights.${line}`),
  ...entry,
});

/**
 * These are functions, called anew for each template, and some entries pass the name of their main
 * ticket, such as "place" or "spectator". Entries may spread a result to change its
 * `bestForCapacity`. The festival does so to split at 2000: a capacity of 2000 suits only the
 * early bird structure and 2001 only the releases, so pickBestForCapacityOption finds one
 * candidate on either side. The beer festival sets the range to undefined, which keeps its single
 * price from being suggested for any capacity. Members of `extras`, by contrast, are listed
 * without a call and appear in several templates, so don't alter them in place.
 */
const { onePrice, earlyBird, releases } = structures;

/** The built-in templates, in the order of the gallery. */
export const EVENT_TEMPLATES: readonly EventTemplate[] = [
  template({
    id: "concert",
    eventType: "concert",
    icon: "music",
    recommendKeywords: ["concert", "gig", "band", "live music", "jazz", "orchestra", "singer", "acoustic", "recital"],
    base: { startTime: "19:30", endTime: "23:00" },
    questions: [
      strategy(earlyBird(), onePrice(), releases()),
      ...figures(25, 400),
      seating,
      extras.vip,
      extras.merchandise,
      extras.meetAndGreet,
      extras.vipTables,
    ],
  }),
  template({
    id: "clubNight",
    eventType: "clubShow",
    icon: "disc",
    recommendKeywords: [
      "club night",
      "club",
      "dj",
      "techno",
      "house music",
      "rave",
      "dance party",
      "disco",
      "nightclub",
      "party",
    ],
    base: { startTime: "22:00", endTime: "04:00", minimumAge: "18" },
    questions: [
      strategy(releases(), earlyBird(), onePrice()),
      ...figures(20, 600),
      extras.vip,
      extras.vipTables,
      extras.drinks,
      extras.groups,
    ],
  }),
  template({
    id: "festival",
    eventType: "festival",
    icon: "tent",
    recommendKeywords: ["festival", "music festival", "weekender", "open air", "main stage", "line-up", "lineup"],
    base: { startTime: "12:00", endTime: "23:00" },
    questions: [
      strategy(
        { ...releases(), bestForCapacity: { min: 2001 } },
        { ...earlyBird("festivalPass"), bestForCapacity: { max: 2000 } },
      ),
      ...figures(90, 3000),
      days(2),
      extras.vip,
      extras.children,
      extras.camping,
      extras.parking,
      extras.merchandise,
    ],
  }),
  template({
    id: "comedyNight",
    eventType: "comedyShow",
    icon: "microphone-2",
    recommendKeywords: ["comedy", "stand-up", "stand up", "comedian", "improv", "open mic", "comedy night"],
    base: { startTime: "20:00", endTime: "22:30" },
    questions: [
      strategy(onePrice(), earlyBird(), {
        id: "frontRows",
        keywords: ["front row", "front seats"],
        tickets: [row("frontRow", 1.5, { capacityShare: 0.2 }), row("generalAdmission", 1, { capacityShare: 0.8 })],
      }),
      ...figures(18, 120),
      extras.students,
      extras.drinks,
      extras.vipTables,
    ],
  }),
  template({
    id: "conference",
    eventType: "conference",
    icon: "presentation",
    recommendKeywords: ["conference", "summit", "symposium", "congress", "keynote", "speakers", "talks", "delegates"],
    base: { startTime: "09:00", endTime: "17:30" },
    questions: [
      strategy(earlyBird("standard"), onePrice("standard")),
      ...figures(250, 300),
      days(1),
      extras.vip,
      extras.students,
      extras.online,
      extras.workshops,
      extras.meal,
    ],
  }),
  template({
    id: "workshop",
    eventType: "businessEvent",
    icon: "edit",
    recommendKeywords: ["workshop", "class", "course", "masterclass", "lesson", "training", "seminar", "retreat"],
    base: { startTime: "10:00", endTime: "16:00" },
    questions: [
      strategy(onePrice("place"), earlyBird("place")),
      ...figures(60, 20),
      days(1),
      extras.students,
      extras.online,
      extras.meal,
    ],
  }),
  template({
    id: "foodFestival",
    eventType: "foodFestival",
    icon: "utensils",
    recommendKeywords: ["food festival", "street food", "food market", "food fair", "food", "chefs", "supper club"],
    base: { startTime: "11:00", endTime: "20:00" },
    questions: [
      strategy(earlyBird(), onePrice()),
      ...figures(12, 1500),
      days(1),
      extras.vip,
      extras.children,
      extras.drinks,
      extras.parking,
    ],
  }),
  template({
    id: "beerFestival",
    eventType: "beerFestival",
    icon: "beer",
    recommendKeywords: ["beer festival", "beer", "brewery", "craft beer", "cider", "tasting", "ale"],
    base: { startTime: "13:00", endTime: "22:00", minimumAge: "18" },
    questions: [
      strategy(
        {
          id: "sessions",
          keywords: ["session", "afternoon and evening"],
          tickets: [
            row("afternoonSession", 1, { capacityShare: 0.5 }),
            row("eveningSession", 1.2, { capacityShare: 0.5 }),
          ],
        },
        { ...onePrice(), bestForCapacity: undefined },
      ),
      ...figures(18, 500),
      days(1),
      extras.vip,
      extras.tastingGlass,
      extras.drinks,
      extras.meal,
    ],
  }),
  template({
    id: "filmScreening",
    eventType: "filmScreening",
    icon: "film",
    recommendKeywords: ["film", "movie", "screening", "cinema", "documentary", "premiere", "outdoor cinema"],
    base: { startTime: "19:00", endTime: "21:30" },
    questions: [
      strategy(onePrice(), {
        id: "sofas",
        keywords: ["sofa", "premium seats"],
        tickets: [row("generalAdmission", 1, { capacityShare: 0.85 }), row("sofaSeat", 1.6, { capacityShare: 0.15 })],
      }),
      ...figures(12, 90),
      extras.students,
      extras.children,
      extras.popcorn,
      extras.drinks,
    ],
  }),
  template({
    id: "sportsEvent",
    eventType: "sportsEvent",
    icon: "trophy",
    recommendKeywords: ["match", "tournament", "race", "marathon", "fun run", "10k", "football", "boxing", "sports"],
    base: { startTime: "14:00", endTime: "18:00" },
    questions: [
      strategy(onePrice("spectator"), {
        id: "participants",
        keywords: ["participant", "runner", "entrant"],
        tickets: [row("participant", 1, { capacityShare: 0.5 }), row("spectator", 0.4, { capacityShare: 0.5 })],
      }),
      ...figures(15, 500),
      extras.vip,
      extras.children,
      extras.merchandise,
      extras.parking,
    ],
  }),
  template({
    id: "galaDinner",
    eventType: "corporateEvent",
    icon: "wine",
    recommendKeywords: [
      "gala",
      "gala dinner",
      "charity dinner",
      "ball",
      "awards",
      "awards dinner",
      "banquet",
      "fundraiser",
      "black tie",
    ],
    base: { startTime: "19:00", endTime: "23:59" },
    tables: [row("tableOfTen", 9.5, { quantity: 15, seats: 10, minGuests: 1, maxGuests: 10 })],
    questions: [
      strategy(onePrice("dinnerSeat"), earlyBird("dinnerSeat")),
      ...figures(120, 100),
      extras.vip,
      extras.drinks,
      extras.parking,
    ],
  }),
  template({
    id: "community",
    eventType: "communityEvent",
    icon: "users",
    recommendKeywords: [
      "meetup",
      "meet-up",
      "community",
      "free event",
      "neighbourhood",
      "open day",
      "networking",
      "free",
    ],
    base: { startTime: "18:30", endTime: "21:00" },
    questions: [
      strategy(
        { id: "free", keywords: ["free"], tickets: [{ ...row("freePlace", 1), price: 0 }] },
        {
          id: "deposit",
          keywords: ["deposit", "no-show", "no show"],
          tickets: [row("placeWithDeposit", 1, { refundedUponCheckIn: true })],
        },
        {
          id: "donation",
          keywords: ["donation", "pay what you can", "supporter"],
          tickets: [
            { ...row("freePlace", 1, { capacityShare: 0.7 }), price: 0 },
            row("supporter", 1, { capacityShare: 0.3 }),
          ],
        },
      ),
      ...figures(5, 80),
      extras.online,
      extras.drinks,
    ],
  }),
];

/**
 * Callers must be ready for undefined: an id found in neither list gives it, and so does the id of
 * a shared template when `others` is left out. Pass the converted templates, not the records the
 * server lists, because the prefix of their ids is added during conversion.
 */
export function findEventTemplate(id: string, others: readonly EventTemplate[] = []): EventTemplate | undefined {
  // Ids are compared exactly and a built-in template wins over another with the same id.
  // "community" finds the built-in one above, whereas "community:7" matches none of these and is
  // sought in `others`.
  return EVENT_TEMPLATES.find((template) => template.id === id) ?? others.find((template) => template.id === id);
}
