/*
 * Lets a user claim a venue for a brand in four steps: get a code by mail, confirm it, state a
 * role, link the venue. What is known between the steps lives in one-time tokens. The code is kept
 * under venue, user and address, and confirming it yields a hand-off token, which the role step
 * exchanges for a newer one. Nothing changes on the venue until the link step, which also adds the
 * user to its members. The other routes list the venues that a brand manages or could claim.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { newCode, oneTimeTokens } from "../../auth/one-time.ts";
import { CODE_MINUTES, sendMessage } from "../../outside/messages.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { brandFor } from "../../rights.ts";
import { joinVenue, venueMembers, venues, type VenueRow } from "./venues.ts";

/**
 * How many codes may be compared for one that was sent, right or wrong.
 */
const CODE_TRIES = 5;

/** What a hand-off token proves. Recording the role gives a newer one; linking the venue spends both. */
interface Claim {
  venueId: string;
  userId: string;
  earlierToken?: string;
  authority?: string;
  name?: string;
}

/**
 * Null means that the venue can be claimed. That takes a domain, because the code goes to an
 * address there. A venue with a phone number alone gives "no_website", one with neither gives
 * "no_published_contact".
 */
function blockedReason({ brandId, domain, phone }: VenueRow): string | null {
  if (brandId) return "already_managed";
  if (domain) return null;
  return phone ? "no_website" : "no_published_contact";
}

/**
 * Shows blocked venues as well, with the reason, so that a client can explain why one can't be
 * chosen.
 */
const toCandidate = (row: VenueRow) => {
  const { id, name, city, domain } = row;
  return { id, name, city, domain, blocked_reason: blockedReason(row) };
};

export function addVenueClaimRoutes({ app, world }: Api): void {
  // The last argument is the lifetime in minutes. Codes are stored under a key built here, while
  // claims are known by the token that `issue` returns.
  const codes = oneTimeTokens<{ code: string; triesLeft: number }>(world, "venue-codes", CODE_MINUTES);
  const claims = oneTimeTokens<Claim>(world, "venue-claims", 30);

  // Called at the code, confirm and link steps, since another brand may have linked the venue in
  // between.
  function claimable(id: string | undefined): VenueRow {
    const row = venues(world).find(id);
    if (!row) throw new Refusal(404, "This venue doesn't exist");
    if (blockedReason(row)) throw new Refusal(422, "This venue can't be claimed any more.");
    return row;
  }

  // Looks without spending, so a token survives a refused request. Somebody else's token gets the
  // same answer as one that has run out.
  function claimOf(token: string | undefined, userId: string): Claim {
    const claim = claims.peek(token);
    if (claim?.userId !== userId) throw new Refusal(422, "This claim has run out. Start it again.");
    return claim;
  }

  app.get("/api/brands/:id/venues", (c) => {
    const { id } = brandFor(c, "brand.manage");
    const managed = venues(world).all(({ brandId }) => brandId === id);
    const found = searchIn(managed, c.req.query(), ({ name, city }) => [name, city]);
    return c.json(paged.offset(pageOf(found, c.req.query())));
  });

  app.get("/api/brands/:id/venues/:venueId", (c) => {
    const { id } = brandFor(c, "brand.manage");
    const venue = venues(world).find(c.req.param("venueId"));
    // A venue that doesn't exist has no `brandId` either, so it gets the same answer as one of
    // another brand.
    if (venue?.brandId !== id) throw new Refusal(404, "This venue isn't the brand's");
    return c.json({ data: venue });
  });

  // The places of the brand's own events.
  app.get("/api/brands/:id/venue-claims/suggestions", (c) => {
    const { id } = brandFor(c, "brand.manage");
    // Events carry only the name of their venue, so the match is by exact name.
    const played = world.events.all(({ ownerId }) => ownerId === id).map(({ venue }) => venue?.displayName);
    const found = venues(world).all(({ name, brandId }) => brandId !== id && played.includes(name));
    return c.json({ data: { venues: pageOf(found, c.req.query()).rows.map(toCandidate) } });
  });

  app.get("/api/brands/:id/venue-claims/search", (c) => {
    const { id } = brandFor(c, "brand.manage");
    // Venues of other brands stay in the results and are marked "already_managed".
    const others = venues(world).all(({ brandId }) => brandId !== id);
    const found = searchIn(others, c.req.query(), ({ name, city }) => [name, city]);
    return c.json({ data: { venues: pageOf(found, c.req.query()).rows.map(toCandidate) } });
  });

  app.post("/api/venue-claims/:id/code", async (c) => {
    const user = userOf(c, world);
    const { id, name, domain } = claimable(c.req.param("id"));
    const { email = "" } = await readAttributes<{ email?: string }>(c);
    const [, initial, host] = /^([^\s@])[^\s@]*@([^@]+)$/.exec(email.toLowerCase()) ?? [];
    refuseFields({ email: host !== domain && `Use an address at ${domain}.` });
    const code = newCode();
    // The key holds the address as it was typed, not in lower case. The confirm step builds the
    // same key, so it has to be sent the same spelling.
    codes.issue({ code, triesLeft: CODE_TRIES }, `${id}/${user.id}/${email}`);
    sendMessage(world, { to: email, subject: `Your code to claim ${name}`, code });
    return c.json({ data: { attributes: { masked_email: `${initial}•••@${domain}`, expires_in: CODE_MINUTES * 60 } } });
  });

  app.post("/api/venue-claims/:id/confirm", async (c) => {
    const user = userOf(c, world);
    const { id } = claimable(c.req.param("id"));
    const { email, code } = await readAttributes<{ email?: string; code?: string }>(c);
    const key = `${id}/${user.id}/${email}`;
    const sent = codes.peek(key);
    if (!sent) throw new Refusal(422, "That code has run out. Ask for another.");
    // The count is compared first and lowered afterwards. Starting from 5, five tries pass and the
    // sixth meets 0, even with the right code. This relies on `peek` handing out the stored
    // object.
    if (sent.triesLeft-- <= 0) throw new Refusal(429, "Too many wrong codes. Ask for another.");
    refuseFields({ code: code !== sent.code && "That isn't the code we sent." });
    // A code confirms once. Only a right one gets here, so a wrong try leaves it waiting.
    codes.spend(key);
    return c.json({ data: { attributes: { handoff_token: claims.issue({ venueId: id, userId: user.id }) } } });
  });

  app.post("/api/venue-claims/role", async (c) => {
    const { handoffToken, authority = "", name } = await readAttributes<Record<string, string | undefined>>(c);
    const claim = claimOf(handoffToken, userOf(c, world).id);
    refuseFields({ authority: !["venue_lead", "venue_team"].includes(authority) && "Required" });
    // Copies the claim and adds the role. The former token goes along as `earlierToken`, so that
    // the link step can spend it too.
    const newer = claims.issue({ ...claim, authority, name, earlierToken: handoffToken });
    return c.json({ data: { attributes: { handoff_token: newer } } });
  });

  app.post("/api/brands/:id/venue-claims/link", async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { id, email, firstName, lastName } = userOf(c, world);
    const { handoffToken } = await readAttributes<{ handoffToken?: string }>(c);
    // The user's own name stands in only if the role step recorded none.
    const { venueId, authority, earlierToken, name = `${firstName} ${lastName}` } = claimOf(handoffToken, id);
    // The token from the confirm step carries no authority, so this catches a client that skipped
    // the role step.
    refuseFields({ authority: !authority && "Required" });
    // `claimable` throws before the assignment if the venue was taken meanwhile. From here on the
    // venue itself counts as managed.
    claimable(venueId).brandId = brand.id;
    // Spent only once the venue is linked. A request refused earlier can be repeated with the same
    // token.
    for (const token of [handoffToken, earlierToken]) claims.spend(token);
    joinVenue(world, { venueId, email, name, role: authority === "venue_lead" ? "owner" : "admin" });
    // Counted after `joinVenue`, so that the person who has just joined is included. Somebody from
    // the "venue_team" joins as an administrator, which can leave the owner's seat vacant.
    const owners = venueMembers(world).all((member) => member.venueId === venueId && member.role === "owner");
    const attributes = { venue_id: venueId, brand_id: brand.id, authority, owner_seat_vacant: !owners.length };
    return c.json({ data: { attributes } });
  });
}
