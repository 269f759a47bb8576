/*
 * Hands a prepared brand, with a draft event, to the person it was prepared for, and separately
 * lets somebody claim a venue's page. The handoff token in the e-mailed link opens the review,
 * move-draft and complete steps; completing gives out a second token, which opens the payout step.
 * Every step but the review needs a signed-in user whose address is the one invited, and the first
 * of them creates the brand. Adding the routes also prepares one sample of each link.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { maskAddress, sameAddress } from "./accounts.ts";
import { createDraftEvent } from "./guest-drafts.ts";
import { sendMessage } from "../outside/messages.ts";
import { newToken, oneTimeTokens } from "./one-time.ts";
import { createOwnBrand } from "./sign-up.ts";
import { visitorOf } from "./team-invitations.ts";

/**
 * Goes to the browser in this form, hence the names with underscores.
 */
interface SetupDraft {
  status: string;
  /**
   * Null until the draft has become an event; this is also what stops a second move.
   */
  event_id: string | null;
  display_name: string;
  start_date: string;
  start_time: string;
  venue_name: string;
  city: string;
}

/** A brand, and perhaps an event, that was prepared for somebody who has yet to take it over. */
interface SetupRow {
  id: string;
  email: string;
  brandName: string;
  /**
   * Shows that the caller has the e-mailed link. The payout token isn't in that message; the
   * complete step gives it out.
   */
  handoff: string;
  payout: string;
  draft: SetupDraft | null;
  /**
   * Set by the first takeover and used again by the later ones.
   */
  brandId?: string;
}

const setupsOf = table<SetupRow>();
const claimsOf = (world: World) => oneTimeTokens<string>(world, "venue claims", 14 * 24 * 60);

/** Prepares an organiser's set-up and e-mails its link; gives the link's path. */
export function prepareOrganiserSetup(world: World, email: string, brandName: string): string {
  // The date is the first ten characters of the API time 45 days from now; move-draft later joins
  // it with the start time.
  const draft: SetupDraft = {
    status: "open",
    event_id: null,
    display_name: `${brandName}: First Night`,
    start_date: toApiTime(world.now().getTime() + 45 * DAY).slice(0, 10),
    start_time: "19:30",
    venue_name: "Harbourside Warehouse",
    city: "Bristol",
  };
  const tokens = { id: newToken(), handoff: newToken(), payout: newToken() };
  const { id, handoff } = setupsOf(world).add({ ...tokens, email, brandName, draft });
  // The id is in the path, but the handoff token is in the fragment, which browsers don't send to
  // the server. The page has to post it in the body, where `open` reads it.
  const link = { label: "Finish your set-up", path: `/organiser-setup/${id}#handoff=${handoff}` };
  sendMessage(world, { to: email, subject: `${brandName} is ready for you`, link });
  return link.path;
}

/** E-mails the link that claims a venue's page; gives its path. */
export function offerVenueClaim(world: World, email: string, venueName: string): string {
  const link = { label: "Claim your venue", path: `/welcome#claim=${claimsOf(world).issue(venueName)}` };
  sendMessage(world, { to: email, subject: `Manage the page of ${venueName}`, link });
  return link.path;
}

export function addOrganiserSetupRoutes({ app, world }: Api): void {
  prepareOrganiserSetup(world, "leo@tidepool.example", "Tidepool Sessions");
  offerVenueClaim(world, "bookings@tramdepot.example", "The Old Tram Depot");

  app.post("/api/venue-claims/exchange", async (c) => {
    // Spending makes the code work once. Unknown and expired codes get the same answer as used
    // ones.
    const venue = claimsOf(world).spend((await readAttributes<{ code?: string }>(c)).code);
    if (!venue) throw new Refusal(410, "This code was already used", { code: "already_used" });
    return c.json({ data: { ready: true, handoff_token: newToken(), venue_name: venue } });
  });

  async function open(c: Context, kind: "handoff" | "payout"): Promise<SetupRow> {
    const setup = setupsOf(world).find(c.req.param("id"));
    if (!setup) throw new Refusal(404, "There is no such set-up");
    const sent = await readAttributes(c);
    // `kind` picks the field in both the body and the row, so a handoff token sent to the payout
    // step doesn't match.
    if (sent[kind] !== setup[kind]) throw new Refusal(410, "This link is no longer valid");
    return setup;
  }

  /** Makes the prepared brand the signed-in user's, once. */
  function takeOver(c: Context, setup: SetupRow): string {
    const user = userOf(c, world);
    if (!sameAddress(user.email, setup.email)) throw new Refusal(403, "This set-up belongs to another account");
    // Creates the brand only while no id is set, so repeating a step, or completing after
    // move-draft, keeps the same brand.
    setup.brandId ??= createOwnBrand(world, user, { displayName: setup.brandName, countryCode: "gb" }).id;
    return setup.brandId;
  }

  // Leaves out both tokens and masks the address, since a review needs no session. With nobody
  // signed in, is_other_account is false.
  const toSetup = ({ email, brandName, draft }: SetupRow, user: UserRow | undefined) => ({
    email: maskAddress(email),
    brand_name: brandName,
    is_other_account: !!user && !sameAddress(user.email, email),
    draft,
  });

  app.post("/api/organiser-setup/:id/review", async (c) =>
    c.json({ data: toSetup(await open(c, "handoff"), visitorOf(c, world)) }),
  );

  app.post("/api/organiser-setup/:id/move-draft", async (c) => {
    const setup = await open(c, "handoff");
    const ownerId = takeOver(c, setup);
    const { draft } = setup;
    // Posting again finds event_id set and creates no second event; the answer is the same set-up.
    if (draft && !draft.event_id) {
      const end = `${draft.start_date} 23:00:00`;
      // With the start time "19:30" the event runs from 19:30:00 to 23:00:00 on one day, and sales
      // end when it does.
      const times = { startDate: `${draft.start_date} ${draft.start_time}:00`, endDate: end, salesEndDate: end };
      draft.event_id = createDraftEvent(world, ownerId, draft.display_name, times).id;
      draft.status = "claimed";
    }
    return c.json({ data: toSetup(setup, userOf(c, world)) });
  });

  app.post("/api/organiser-setup/:id/complete", async (c) => {
    const setup = await open(c, "handoff");
    takeOver(c, setup);
    return c.json({ data: { next_path: `/organiser-setup/${setup.id}/payout#payout=${setup.payout}` } });
  });

  app.post("/api/organiser-setup/:id/payout", async (c) => {
    // The takeover is repeated here, so the account is checked again and there is a brand id even
    // if the complete step was the first to be left out.
    const brandId = takeOver(c, await open(c, "payout"));
    return c.json({ data: { next_path: "/welcome/payout-mode", brand_id: brandId } });
  });
}
