/*
 * Greets organisers whose brand has had no event for a long time. Adding the routes first seeds
 * one such organiser, with a brand and an old event. The list route then works out, at each
 * request, which of the user's brands have been away, and leaves out those that this user has
 * dismissed. The highlights are a fixed text with the brand's name put in.
 */
import type { HighlightsDocument } from "../../src/home/welcome/welcome-back.ts";
import { userOf, type Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { brandFor } from "../rights.ts";
import { seedEvents, seedUsers } from "../seed.ts";
import { table } from "../table.ts";
import { joinTeam, roleOn } from "../teams.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

const AWAY_DAYS = 270;

/** An organiser who has been away; the demo account's password is theirs too. */
export const RETURNING_EMAIL = "oskar@harbourfolk.example";

/**
 * Copies the first seeded user and event and overrides what must differ, so the new rows keep
 * every other field of their templates. Without a template nothing is seeded.
 */
function seedReturningOrganiser(world: World): void {
  const [user] = seedUsers();
  // 400 days back leaves 130 days of room beyond `AWAY_DAYS`.
  const [event] = seedEvents(new Date(world.now().getTime() - 400 * DAY));
  if (!user || !event) return;
  world.users.add({ ...user, id: "71", firstName: "Oskar", lastName: "Brandt", email: RETURNING_EMAIL });
  const brand = { displayName: "Harbour Folk Club", slug: "harbour-folk-club", country: "uk", currency: "GBP" };
  world.brands.add({ ...brand, id: "71", imageURL: null });
  // The first "71" is the user and the second the brand; they may be equal because users and
  // brands are separate collections.
  joinTeam(world, "71", "brand", "71", "owner");
  const names = { displayName: "Shanty Night", shortName: "Shanty Night", slug: "shanty-night" };
  // `ownerId` holds the brand's id, not the user's: the list route finds a brand's events by it.
  world.events.add({ ...event, ...names, id: "171", ownerId: "71", descriptions: {}, hasSales: false });
}

const highlightsFor = (brandName: string): HighlightsDocument => ({
  hero: {
    eyebrow: "While you were away",
    title: `Good to have ${brandName} back`,
    subtitle: "These are the changes that matter most for your next event.",
  },
  highlights: [
    {
      icon: "sparkle",
      category: "feature",
      title: "Describe it, and it's set up",
      body: "Write a few lines about your event, and the wizard fills in its dates and tickets.",
    },
    {
      icon: "calendar",
      category: "feature",
      title: "Publish on schedule",
      body: "Choose the moment at which an event goes live, in the time of its venue.",
    },
    {
      icon: "security",
      category: "improvement",
      title: "Sign in with a passkey",
      body: "Your fingerprint or your face takes the place of a password.",
    },
    {
      icon: "devices",
      category: "fix",
      title: "Your events, also offline",
      body: "Without a connection the dashboard shows what it last knew.",
    },
  ],
  closing: {
    title: "Ready for the next one?",
    body: "Your brand and your team are as you left them.",
    cta: "create_event",
  },
});

/**
 * The id is the user's and the brand's, joined by a slash, so a dismissal by one owner leaves the
 * offer standing for the others.
 */
const dismissals = table<{ id: string }>();

export function addWelcomeBackRoutes({ app, world }: Api): void {
  seedReturningOrganiser(world);

  app.get("/api/me/welcome-back", (c) => {
    const user = userOf(c, world);
    const longAgo = toApiTime(world.now().getTime() - AWAY_DAYS * DAY);
    const data = world.brands
      .all(
        ({ id }) =>
          ["owner", "admin"].includes(roleOn(world, user.id, "brand", id) ?? "") &&
          !dismissals(world).find(`${user.id}/${id}`),
      )
      .flatMap(({ id, displayName }) => {
        // An event without a start date sorts behind every real date, so a brand that is still
        // planning one doesn't count as away.
        const starts = world.events.all(({ ownerId }) => ownerId === id).map(({ startDate }) => startDate || "9999");
        // These times are text that begins with the year, so sorting them as strings puts the
        // latest at the end. A brand without events gives undefined here and drops out below.
        const last = starts.sort().at(-1);
        // On 1 October 2026 the limit falls on 4 January: a last event in December 2025 brings the
        // offer, one in February 2026 doesn't. The empty list makes `flatMap` skip the brand.
        return last && last < longAgo ? { brand_id: id, brand_name: displayName, last_event_created_at: last } : [];
      });
    return c.json({ data });
  });

  app.post("/api/me/welcome-back/:id/dismiss", (c) => {
    // Has to build the id exactly as the list route looks it up, user first.
    dismissals(world).add({ id: `${userOf(c, world).id}/${c.req.param("id")}` });
    return c.body(null, 204);
  });

  app.get("/api/me/welcome-back/:id/highlights", (c) =>
    c.json({ document: highlightsFor(brandFor(c, "brand.view").displayName) }),
  );
}
