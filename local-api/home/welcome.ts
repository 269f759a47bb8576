/*
 * Answers what a new organiser sees on the home: no welcome, a short wait, or a greeting with the
 * steps still to do. Nearly everything is derived from the world at each request, so a step goes
 * away as soon as its work is done. Only the end of the wait, the chosen type and the dismissal
 * are stored, in one row per user. The routes that change this row answer with the welcome worked
 * out afresh.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { defaultMethodOf } from "../banking/payment-methods/methods.ts";
import { DAY } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { sum } from "../rows.ts";
import { ticketCountOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { table } from "../table.ts";
import { roleOn, teamOf } from "../teams.ts";
import { isCancelled } from "../tickets/inventory.ts";
import type { EventRow, UserRow } from "../world.ts";

/**
 * Counted from the moment at which the user's row is created, not from sign-up.
 */
const RESEARCH_MS = 2000;
const NEW_FOR_MS = 30 * DAY;

// prettier-ignore
const ORGANISATION_TYPES = [
  "promoter", "festival", "venue", "nightclub", "theatre", "artist", "sports", "conference", "education", "charity",
  "community", "agency", "other",
];

interface WelcomeRow {
  /** The user's. */
  id: string;
  /**
   * In milliseconds on the world's clock, so tests can pass the wait by advancing it.
   */
  readyAt: number;
  chosenType?: string;
  isDismissed?: boolean;
}

const welcomes = table<WelcomeRow>();

/** The welcome of a new organiser. Nobody is researched here: it is made of what the platform knows of them. */
export function addWelcomeRoutes({ app, world }: Api): void {
  const now = () => world.now().getTime();
  // Creates the row at the first call and returns the same one later, so asking again doesn't
  // restart the wait.
  const rowOf = ({ id }: UserRow) =>
    welcomes(world).find(id) ?? welcomes(world).add({ id, readyAt: now() + RESEARCH_MS });

  function welcomeOf(user: UserRow) {
    const brands = world.brands.all(({ id }) => !!roleOn(world, user.id, "brand", id));
    const brand = brands.find(({ id }) => roleOn(world, user.id, "brand", id) === "owner");
    const events = world.events.all(({ id }) => !!roleOn(world, user.id, "event", id));
    // Without a creation date the parse gives NaN, the comparison is false, and the user doesn't
    // count as new.
    const isNew = now() - Date.parse(user.createdAt ?? "") < NEW_FOR_MS;
    // Someone who was only invited to another's brand or event gets no welcome. Someone with
    // nothing at all does, and so does the owner of a brand.
    if (!isNew || (!brand && brands.length + events.length > 0)) return { status: "none" };

    // Comes after the check above, so reading the welcome makes no row for users who get none.
    const { readyAt, chosenType, isDismissed } = rowOf(user);
    if (isDismissed) return { status: "dismissed" };
    if (now() < readyAt) return { status: "pending" };
    const type = chosenType ?? "promoter";
    // The order here is the order shown. A user with nothing gets `create_brand` and
    // `create_event`; the other three need a brand first. A step whose condition fails leaves a
    // falsy value, which `flatMap` drops.
    const steps = [
      !brand && "create_brand",
      !events.length && "create_event",
      brand && !defaultMethodOf(world, brand.id) && !brand.accountNumber && "connect_payments",
      brand && teamOf(world, "brand", brand.id).length < 2 && "invite_team",
      brand && type === "venue" && "claim_venue",
    ].flatMap((key) => (key ? { key } : []));
    return {
      status: "ready",
      research_id: Number(user.id),
      brand_id: brand?.id,
      confidence: 0.6,
      organisation_type: type,
      organisation_type_source: chosenType ? "user" : "ai",
      organisation_types: ORGANISATION_TYPES,
      company: brand && { name: brand.displayName, website: brand.website, event_kinds: [], achievements: [] },
      welcome: greetingOf(user, brand?.displayName ?? "you", events, steps.length > 0),
      steps,
      sources: [],
      language: "en-GB",
    };
  }
  /** It follows what the organiser has got to. */
  function greetingOf({ firstName }: UserRow, name: string, events: EventRow[], hasSteps: boolean) {
    // The sentence about steps appears only when there are some, and starts with a space because
    // it is appended to another.
    const onSteps = (text: string) => (hasSteps ? ` These steps ${text}.` : "");
    const everPublished = events.filter(({ status }) => status === "published");
    const published = everPublished.filter((event) => !hasEnded(world, event) && !isCancelled(event));
    // Needs a published event in the past tense: if nothing was ever published, the last greeting
    // is the right one, not this.
    if (everPublished.length > 0 && published.length === 0)
      return {
        headline: `What comes next, ${firstName}?`,
        message: "A copy of your last event has its tickets already.",
      };
    // Counts tickets of running events only. This is checked before the on-sale greeting, since an
    // event that sells is also on sale.
    const sold = sum(published, ({ id }) => sum(salesOf(world, id).orders, ticketCountOf));
    if (sold > 0)
      return {
        headline: `Your tickets are selling, ${firstName}`,
        message: `${sold} sold so far.${onSteps("help you to get ready for the day")}`,
      };
    const [first] = published;
    if (first)
      return {
        headline: `${first.displayName} is on sale, ${firstName}`,
        message: `${first.flagInvitationsOnly ? "Invite" : "Send its link to"} the people who should come.${onSteps("help you to sell more")}`,
      };
    return {
      headline: `Let's get ${name} on sale, ${firstName}`,
      message: `A few minutes from now your first tickets can be online.${onSteps("take you there")}`,
    };
  }
  const answer = (c: Context) => c.json({ data: welcomeOf(userOf(c, world)) });

  app.get("/api/me/welcome", answer);

  app.put("/api/me/welcome", async (c) => {
    const row = rowOf(userOf(c, world));
    const { organisation_type: type = "" } = await readAttributes<{ organisation_type?: string }>(c);
    if (!ORGANISATION_TYPES.includes(type))
      throw new Refusal(422, "Validation failed", { fields: { organisation_type: "This type is not known" } });
    // Changed on the row itself, so the answer below already shows the chosen type, with "user" as
    // its source.
    row.chosenType = type;
    return answer(c);
  });

  app.post("/api/me/welcome/dismiss", (c) => {
    rowOf(userOf(c, world)).isDismissed = true;
    return answer(c);
  });
}
