/*
 * Serves the page on which a trader follows and changes its application. A link's token leads to
 * one trader row; GET draws the page from it with pageOf. The changing routes wrap an act in
 * answer, which refuses read-only traders, carries the act out once per request key and sends back
 * the page drawn anew. What a trader says of itself is written to each date of its application
 * through changeEach, while the load-in time, contract and vehicles concern the one date. Acts are
 * synchronous, so anything awaited has to be read before them.
 */
import { createHash } from "node:crypto";
import type { Context } from "hono";
import { anchorOf } from "../../src/site/map-geometry.ts";
import { readAttributes, refuseFields, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { fileIn } from "../artists/document-files.ts";
import { announcedStartOf, announcedVenueOf, hasEnded } from "../events/event-day.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { cancelVehicle, expectVehicle, moveVehicle } from "../site/arrivals/deliveries.ts";
import { pitchOf, placesOf, siteMaps, zoneOf, type MapPlaceRow } from "../site/map-places.ts";
import { moves, type MoveRow } from "../site/map/move-requests.ts";
import { hasChanges, listingFrom, listingOf, sendListing, type Listing } from "../site/trader-directory.ts";
import {
  agreedTerms,
  bookedOn,
  codeOf,
  isTrading,
  leavePitch,
  sameApplication,
  showInvoice,
  traders,
  vehiclesOf,
  type TraderRow,
} from "../site/traders.ts";
import { loadInSlots, vehicleBookings, vehicleFields } from "../site/traders/load-in.ts";
import { payPath } from "../site/traders/invoices.ts";
import { paperworkOf, type Paper } from "../site/traders/paperwork.ts";
import { currencyOf, declareTakings, takings } from "../site/traders/takings.ts";
import { tradeSettingsOf } from "../site/traders/trade-settings.ts";
import { isCancelled, isDayUnknown } from "../tickets/inventory.ts";
import { toIso } from "../times.ts";
import { amend, enter } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { headerWithPlace, makeDemoLinks, nameOnPages, openLink, type LinkRow } from "./links.ts";

/**
 * Serves both directions: the page shows these fields and a PATCH accepts no others. A trader's
 * kind is shown separately, so it can be read here but not changed.
 */
const OWN_FIELDS = [
  "business_name",
  "offering",
  "contact_name",
  "email",
  "phone",
  "website",
  "power_amps",
  "needs_water",
] as const;

/**
 * Declined and withdrawn are the two final refusals; a settled trader isn't over in this sense and
 * keeps its page open for changes.
 */
const isOver = ({ status }: TraderRow): boolean => /^(declined|withdrawn)$/.test(status);
/** Whoever has given up one date of a series, or whose event is cancelled, may still trade on another. */
const isReadOnly = (world: World, trader: TraderRow): boolean =>
  [trader, ...sameApplication(world, trader)].every(
    (date) => isOver(date) || isCancelled(world.events.find(date.eventId)!),
  );
/** Whoever has traded still owes what was agreed. */
const canWithdraw = (world: World, date: TraderRow): boolean =>
  !isOver(date) && date.status !== "settled" && !hasEnded(world, world.events.find(date.eventId)!);
/**
 * A missing version becomes NaN, which equals nothing, so a request without one is refused like an
 * outdated one.
 */
const refuseStale = (sent: unknown, version: number) => {
  if (Number(sent) !== version) throw new Refusal(409, "This has changed meanwhile", { code: "version_conflict" });
};
/**
 * Gives the trimmed text, or null for blank text and for anything that isn't a string, so it
 * doubles as the test for required fields.
 */
const textOrNull = (sent: unknown) => (typeof sent === "string" && sent.trim()) || null;

/** The part of the site's map around a pitch. */
function mapAround(world: World, pitch: MapPlaceRow) {
  const plan = siteMaps(world).all(({ eventId }) => eventId === pitch.eventId)[0]?.plan;
  // Positions are fractions of the plan's width and height; a pitch without an anchor is treated
  // as lying in the middle.
  const [x, y] = anchorOf(pitch) ?? [0.5, 0.5];
  // The frame covers 0.4 of each side with the pitch at its centre, pushed back where it would
  // leave the plan. An anchor at (0.9, 0.1) gives x = min(0.6, 0.7) = 0.6 and y = max(0, -0.1) =
  // 0, so the frame ends exactly at the right edge.
  const frame = {
    x: Math.max(0, Math.min(0.6, x - 0.2)),
    y: Math.max(0, Math.min(0.6, y - 0.2)),
    width: 0.4,
    height: 0.4,
  };
  // One point strictly inside the frame is enough for a place to be drawn.
  const isNear = ({ points }: MapPlaceRow) =>
    points.some(
      ([left, top]) => left > frame.x && left < frame.x + frame.width && top > frame.y && top < frame.y + frame.height,
    );
  // The trader's own pitch passes the first filter even when it isn't public, and is told from the
  // others by being the same object.
  const items = placesOf(world, pitch.eventId)
    .filter((place) => place.kind !== "line" && (place === pitch || place.is_public || place.icon === "trader"))
    .filter(isNear)
    .map((place) => ({ points: place.points, yours: place === pitch, name: place.name }));
  return plan ? { frame, aspect: plan.height / plan.width, items } : null;
}

/** Whoever has a vehicle come at that time has their place already. */
function isFullFor(world: World, trader: TraderRow, { id, capacity }: { id: string; capacity: number }): boolean {
  const booked = bookedOn(world, id);
  // Rows are compared as objects, so the trader must be the row from the collection and not a
  // copy. With a capacity of 1 and this trader booked, the slot isn't full for them but is for
  // everybody else.
  return !booked.includes(trader) && booked.length >= capacity;
}

/** The time that a trader has chosen, while there is a place for them. */
function slotFor(world: World, trader: TraderRow, slotId: unknown): number {
  const slot = loadInSlots(world).find(Number(slotId));
  // An unknown id and a slot of another event end in the same 404, because a missing slot has no
  // eventId to match.
  if (slot?.eventId !== trader.eventId) throw new Refusal(404, "This time is gone");
  if (isFullFor(world, trader, slot)) throw new Refusal(409, "This time is full", { code: "slot_full" });
  return Number(slot.id);
}

/**
 * Collects the whole page from the current rows and changes nothing, so it can be called again
 * after each act. What depends on being accepted, such as contract, pitch, vehicles, listing and
 * takings, is null until isTrading holds.
 */
function pageOf(world: World, link: LinkRow) {
  const trader = traders(world).find(link.subjectId)!;
  const { id, eventId, status, version } = trader;
  const event = world.events.find(eventId)!;
  const { organiser, event: header } = headerWithPlace(world, link);
  const trades = isTrading(trader);
  const pitch = trades ? pitchOf(world, trader) : null;
  const settings = tradeSettingsOf(world, eventId);
  const agreed = agreedTerms(world, trader);
  // The latest request that wasn't withdrawn counts, so a declined one stays visible with its note
  // until a newer one is made. This relies on the collection keeping the order in which rows were
  // entered.
  const move = moves(world)
    .all((row) => row.sales_vendor_id === Number(id))
    .findLast((row) => row.status !== "withdrawn");
  const listing = listingOf(world, trader);
  // A newer declaration or correction supersedes older ones, so the last row still standing is the
  // one to show.
  const declared = takings(world)
    .all((row) => row.sales_vendor_id === Number(id))
    .findLast((row) => row.status !== "superseded");
  // Nobody drives there on the old day of an event that is postponed.
  const slots = loadInSlots(world).all((slot) => slot.eventId === eventId && !isDayUnknown(event));
  // The contract shows the agreed text once there is one, but its digest is always that of the
  // current terms, since that is what the signing route compares. The end of the event is given
  // only where the header has a date, so an unannounced date can't be read from it.
  return {
    organiser,
    event: {
      ...header,
      ends_at: header.date && event.endDate,
      timezone: event.timezone,
      venue_name: (trades ? event.venue : announcedVenueOf(world, event))?.displayName ?? null,
    },
    trader: {
      status,
      version,
      kind: trader.kind,
      ...Object.fromEntries(OWN_FIELDS.map((name) => [name, trader[name]])),
    },
    read_only: isReadOnly(world, trader),
    currency: currencyOf(world, trader),
    invoices: trader.invoices.map((invoice) => ({
      ...showInvoice(invoice),
      pay_url: new URL(payPath(trader, invoice), world.origin).href,
    })),
    products: trader.products,
    load_in_slots: slots.map((slot) => ({
      id: Number(slot.id),
      label: slot.label,
      starts_at: slot.starts_at,
      ends_at: slot.ends_at,
      is_full: isFullFor(world, trader, slot),
    })),
    load_in_slot_id: trader.load_in_slot_id,
    contract:
      trades && (agreed || settings.contract_terms)
        ? {
            terms: agreed?.text ?? settings.contract_terms,
            digest: digestOf(settings.contract_terms ?? ""),
            accepted_by: agreed?.by ?? null,
            accepted_at: agreed?.at ?? null,
          }
        : null,
    certificates: paperworkOf(trader),
    your_pitch: pitch && {
      code: codeOf(pitch.name),
      zone: zoneOf(world, pitch)?.name ?? null,
      map: mapAround(world, pitch),
    },
    pitch_move: move ? { id: Number(move.id), status: move.status, reason: move.reason, note: move.note } : null,
    can_ask_to_move: !!pitch && move?.status !== "open",
    dates: sameApplication(world, trader)
      .map((row) => {
        // An event that isn't found or has no announced start gives the date "", which sorts
        // before the ISO dates; those sort correctly as plain text.
        const at = world.events.find(row.eventId);
        const held = pitchOf(world, row);
        return {
          sales_vendor_id: Number(row.id),
          date: (at && announcedStartOf(at)?.slice(0, 10)) ?? "",
          event_name: at && nameOnPages(at),
          status: row.status,
          pitch_code: held && codeOf(held.name),
          can_withdraw: canWithdraw(world, row),
          version: row.version,
        };
      })
      .toSorted((one, other) => one.date.localeCompare(other.date)),
    vehicles: trades
      ? vehiclesOf(world, trader).map(({ eventId: _, ...vehicle }) => ({ ...vehicle, id: Number(vehicle.id) }))
      : null,
    listing: trades
      ? {
          ...(listing.draft ?? listingFrom(trader)),
          // The text is the trader's own, which the directory may not show yet.
          status: listing.status === "published" && hasChanges(listing) ? "submitted" : listing.status,
          note: listing.note,
          version: listing.version,
        }
      : null,
    takings: trades
      ? {
          declared: declared
            ? {
                gross_cents: declared.gross_cents,
                card_cents: declared.card_cents,
                cash_cents: declared.cash_cents,
                // The team's own words aren't for the trader.
                note: declared.source === "trader" ? declared.note : null,
                reports: declared.evidence,
                status: declared.status,
                query_note: declared.query_note,
              }
            : null,
        }
      : null,
  };
}

/**
 * A fingerprint of the terms that the page hands out and gets back on signing. Missing terms are
 * hashed as "" in both places, so the two sides agree.
 */
const digestOf = (terms: string) => createHash("sha256").update(terms).digest("hex");

/** A trader's own page; its subject is the trader. */
export function addTraderLink({ app, world }: Api): void {
  makeDemoLinks(world, { kind: "trader", eventId: "101", subjectId: "1", person: "Nico Ferrante" });
  const path = "/api/links/trader/:token";
  const change = (row: TraderRow, values: Partial<TraderRow>) => amend<TraderRow>(world, "sales_vendor", row, values);
  /** A trader has one page for all dates of its application, so what it says of itself holds on each of them. */
  const changeEach = (trader: TraderRow, valuesOf: (date: TraderRow) => Partial<TraderRow>) => {
    // The set keeps the row that was asked for from being amended twice when sameApplication
    // returns it as well. Values are worked out per date, so lists that differ between dates can
    // grow separately.
    for (const date of new Set([trader, ...sameApplication(world, trader)])) change(date, valuesOf(date));
  };

  app.get(path, (c) => c.json({ data: pageOf(world, openLink(c, "trader")) }));

  // Receives the row, the fields sent and the request itself, for path and query parameters. It
  // reports failure by throwing a Refusal; its return value isn't used or awaited.
  type Act = (trader: TraderRow, sent: Record<string, unknown>, c: Context) => void;
  /** Carries an act out once, and answers with the whole page. */
  const answer = (act: Act) => async (c: Context) => {
    const link = openLink(c, "trader");
    const trader = traders(world).find(link.subjectId)!;
    // Requests with files come as multipart forms, whose repeated fields become lists; others are
    // read as attributes.
    const isForm = c.req.header("Content-Type")?.startsWith("multipart/");
    const sent = isForm ? await c.req.parseBody({ all: true }) : await readAttributes(c);
    // The read-only check sits inside the part that is carried out once. A repeated withdrawal of
    // the last date is thus not judged against the closed state that its first run left behind.
    function carryOut(): void {
      if (isReadOnly(world, trader))
        throw new Refusal(403, "Nothing can be changed here any more", { code: "read_only" });
      act(trader, sent, c);
    }
    oncePerRequestKey(c, world, carryOut, sent);
    // Drawn after the act, so the answer holds the new versions that the next change has to send
    // back.
    return c.json({ data: pageOf(world, link) });
  };

  app.patch(
    path,
    answer((trader, { expected_version, ...sent }) => {
      refuseStale(expected_version, trader.version);
      // Fields equal to this date's value are dropped before the rest is written to each date. If
      // this date has 16 amps, another has 63 and the form sends 16 with a new phone number, the
      // phone changes on both and the 63 stays.
      const news = OWN_FIELDS.filter((name) => name in sent && sent[name] !== trader[name]);
      const values = Object.fromEntries(news.map((name) => [name, sent[name]]));
      // The name may be left out of a change, but once it is sent it can't be blank.
      refuseFields({ business_name: "business_name" in values && !textOrNull(values.business_name) && "Required" });
      changeEach(trader, () => values);
    }),
  );
  app.post(
    `${path}/products`,
    answer((trader, { name, price_cents }) => {
      refuseFields({ name: !textOrNull(name) && "Required" });
      // Ids go on from the highest in use: 1 and 4 give 5, and an empty list gives 1.
      const id = Math.max(0, ...trader.products.map((product) => product.id)) + 1;
      const product = { id, name: String(name).trim(), price_cents: price_cents as number | null };
      const products = [...trader.products, product];
      // The whole list of this date replaces that of the other dates, so all of them end up with
      // the same products and ids.
      changeEach(trader, () => ({ products }));
    }),
  );
  app.delete(
    `${path}/products/:id`,
    answer((trader, _, c) => {
      // An id that isn't in the list removes nothing and still answers with the page, so deleting
      // twice does no harm.
      const products = trader.products.filter(({ id }) => id !== Number(c.req.param("id")));
      changeEach(trader, () => ({ products }));
    }),
  );
  app.post(
    `${path}/load-in`,
    answer((trader, { load_in_slot_id }) => {
      const slotId = slotFor(world, trader, load_in_slot_id);
      // Has to be read before the row is amended, as it decides which vehicles move along.
      const before = trader.load_in_slot_id;
      change(trader, { load_in_slot_id: slotId });
      // Vehicles that were booked for the trader's former time follow to the new one; those with a
      // time of their own stay. If there was no time before, null matches the vehicles without
      // one, and they get the new time.
      for (const vehicle of vehiclesOf(world, trader))
        if (vehicle.load_in_slot_id === before) moveVehicle(world, vehicle, slotId);
    }),
  );
  app.post(
    `${path}/contract`,
    answer((trader, { signer_name, digest }) => {
      const text = tradeSettingsOf(world, trader.eventId).contract_terms ?? "";
      // Compares what the trader has read with the terms as they stand now, so nobody signs a text
      // that was changed while the page was open.
      if (digest !== digestOf(text)) throw new Refusal(409, "The terms have changed", { code: "version_conflict" });
      refuseFields({ name: !textOrNull(signer_name) && "Required" });
      // The text itself is kept with the signature, so later edits of the settings don't alter
      // what was agreed. It goes on this date alone, because the terms belong to its event.
      change(trader, { accepted_terms: { text, by: String(signer_name), at: toIso(world.now()) } });
    }),
  );
  app.post(`${path}/certificates`, async (c) => {
    // Reading the file has to be awaited, which an act can't do, so it happens first and the act
    // is then built around the file's name.
    const { name: filename } = await fileIn(c);
    return answer((trader, { label, expires_on }) => {
      const wanted = String(label).trim();
      refuseFields({ label: !wanted && "Required" });
      // Each date gets its own paper, numbered from its row: trader 3 with two papers already
      // gives 3 * 1000 + 2 = 3002. The dates' ids therefore differ although the certificate is the
      // same.
      changeEach(trader, ({ id, paperwork }) => {
        const paper: Paper = {
          id: Number(id) * 1000 + paperwork.length,
          label: wanted,
          filename,
          status: "received",
          expires_on: textOrNull(expires_on),
          expiry_source: null,
        };
        return { paperwork: [...paperwork, paper] };
      });
    })(c);
  });
  app.put(
    `${path}/listing`,
    answer((trader, { expected_version, ...sent }) => {
      // The listing has a version of its own, apart from the trader's.
      refuseStale(expected_version, listingOf(world, trader).version);
      // The keys of listingFrom decide what may be sent; other names are ignored. Fields that are
      // left out fall back to the trader's own details and not to an earlier draft.
      const names = Object.keys(listingFrom(trader)).filter((name) => name in sent);
      const values = Object.fromEntries(names.map((name) => [name, sent[name]]));
      sendListing(world, trader, { ...listingFrom(trader), ...values } as Listing);
    }),
  );
  app.post(
    `${path}/takings`,
    answer((trader, sent) => {
      const { gross_cents, card_cents = null, cash_cents = null, note } = JSON.parse(String(sent.declaration));
      // Written as "not at least 0" so that a missing amount is refused too: undefined >= 0 is
      // false. An amount of 0 passes.
      refuseFields({ gross_cents: !(gross_cents >= 0) && "Enter 0 or more" });
      const reports = [sent["reports[]"] ?? []].flat().filter((each) => each instanceof File);
      declareTakings(world, trader, { gross_cents, card_cents, cash_cents, note: textOrNull(note), reports });
    }),
  );
  app.post(
    `${path}/vehicles`,
    answer((trader, sent) => {
      const { vehicle, plate, driver_phone, load_in_slot_id } = sent;
      refuseFields({ vehicle: !textOrNull(vehicle) && "Required" });
      // slotFor runs while the values are put together, so a full or unknown time throws before
      // any booking is entered. Without a time the vehicle is booked with null.
      const booking = enter(world, "trader_vehicle", vehicleBookings, {
        ...vehicleFields,
        eventId: trader.eventId,
        sales_vendor_id: Number(trader.id),
        load_in_slot_id: load_in_slot_id ? slotFor(world, trader, load_in_slot_id) : null,
        vehicle: String(vehicle),
        plate: textOrNull(plate),
        driver_phone: textOrNull(driver_phone),
      });
      expectVehicle(world, booking);
      change(trader, {});
    }),
  );
  app.delete(
    `${path}/vehicles/:id`,
    answer((trader, _, c) => {
      // The search is limited to this trader's vehicles, so the id of somebody else's booking
      // gives 404.
      const booking = vehiclesOf(world, trader).find(({ id }) => id === c.req.param("id"));
      if (!booking) throw new Refusal(404, "This booking is gone");
      // The version comes from the query, as this DELETE takes none from a body.
      refuseStale(c.req.query("expected_version"), booking.version);
      cancelVehicle(world, booking);
      change(trader, {});
    }),
  );
  app.post(
    `${path}/dates/:id/withdraw`,
    answer((trader, { expected_version }, c) => {
      // The date to give up may be another row than the one the link opens, so the version and the
      // state checked below are those of that date.
      const date = sameApplication(world, trader).find(({ id }) => id === c.req.param("id"));
      if (!date) throw new Refusal(404, "You haven't applied for this date");
      refuseStale(expected_version, date.version);
      if (!canWithdraw(world, date)) throw new Refusal(409, "This date is over", { code: "version_conflict" });
      leavePitch(world, date);
      // Clears the load-in time together with the status, while the application's other dates stay
      // as they are.
      change(date, { status: "withdrawn", load_in_slot_id: null });
    }),
  );
  app.post(
    `${path}/moves`,
    answer((trader, { reason }) => {
      const wish = textOrNull(reason);
      refuseFields({ reason: !wish && "Required" });
      const { eventId, id } = trader;
      enter<MoveRow>(world, "site_map_move", moves, {
        eventId,
        sales_vendor_id: Number(id),
        reason: wish!,
        status: "open",
        note: null,
      });
    }),
  );
  app.post(
    `${path}/moves/:id/withdraw`,
    answer((trader, _, c) => {
      // An unknown request, one of another trader and one already answered all end in the same
      // 409, since a missing row has no sales_vendor_id to match.
      const move = moves(world).find(c.req.param("id"));
      if (move?.sales_vendor_id !== Number(trader.id) || move.status !== "open")
        throw new Refusal(409, "This request has been answered", { code: "version_conflict" });
      amend<MoveRow>(world, "site_map_move", move, { status: "withdrawn" });
    }),
  );
}
