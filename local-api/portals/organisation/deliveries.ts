// When an outside team's vehicles come, as it books them on its page.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import {
  bookDelivery,
  bookingDetails,
  cancelled,
  deliveryBookings,
  movedTo,
  windowOf,
  windowsToCome,
  type BookingRow,
  type DeliveryWish,
  type WindowRow,
} from "../../site/arrivals/deliveries.ts";
import { amend } from "../../workspace/collection.ts";
import { changeOrganisation, ORGANISATION_PAGE, refuseStale, type OrganisationSection } from "./opened.ts";

/**
 * Ids are strings in the rows but numbers in the references between them, so the organisation "4"
 * owns the bookings with organisation_id 4.
 */
const isOf =
  ({ id }: OrganisationRow) =>
  ({ organisation_id }: BookingRow) =>
    organisation_id === Number(id);

/**
 * Names the fields that an outside team sees of a window. A field added to the row stays unseen
 * until it is listed here.
 */
const showWindow = ({ id, day, start_time, end_time, label }: WindowRow) => {
  return { id: Number(id), day, start_time, end_time, label };
};

export const deliveriesSection: OrganisationSection = {
  key: "deliveries",
  dataOf(world, organisation) {
    // Only windows still to come are offered, but all of the organisation's bookings are shown, so
    // a past delivery stays on the page.
    const windows = windowsToCome(world, organisation.eventId);
    const bookings = deliveryBookings(world).all(isOf(organisation));
    // With nothing to book and nothing booked, the page has no section for deliveries.
    if (!windows.length && !bookings.length) return undefined;
    return {
      windows: windows.map(showWindow),
      bookings: bookings.map((row) => {
        const { id, version, status, status_reason, reference_code, request_key, ...details } = row;
        const window = windowOf(world, row);
        // Only the names in bookingDetails are picked from the rest of the row, so its other
        // columns don't reach the page.
        const own = Object.keys(bookingDetails).map((name) => [name, details[name as keyof typeof bookingDetails]]);
        const state = { id: Number(id), version, status, status_reason, reference_code, request_key };
        return { ...state, ...Object.fromEntries(own), window: window && showWindow(window) };
      }),
    };
  },
};

export function addDeliveryActs({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/deliveries`;

  // The id may come from the body as a number or be missing. As text, 3 matches the window "3",
  // while a missing one becomes "undefined" and matches none, so it is refused too.
  function refusePast({ eventId }: { eventId: string }, windowId: unknown): void {
    if (!windowsToCome(world, eventId).some(({ id }) => id === String(windowId)))
      throw new Refusal(422, "This time is gone", { code: "unknown_window" });
  }

  app.post(path, async (c) => {
    const { link, organisation } = changeOrganisation(c);
    const sent = await readAttributes<DeliveryWish>(c);
    // The window is checked inside the function that runs once per key. A repeat of a finished
    // request then gets its first answer, even if the window has gone since.
    function book() {
      refusePast(organisation, sent.window_id);
      // The organisation comes after what was sent, so an organisation_id in the body can't book
      // for another team.
      const wish = { ...sent, organisation_id: Number(organisation.id) };
      return bookDelivery(world, organisation.eventId, link.person, wish);
    }
    const { id, reference_code } = oncePerRequestKey(c, world, book, sent);
    return c.json({ data: { id: Number(id), reference_code } }, 201);
  });

  type Change = (row: BookingRow, sent: Record<string, unknown>, by: string) => Partial<BookingRow>;
  // Wraps what patch, move and cancel have in common: finding the booking, checking its version
  // and writing. Each changeOf only returns the fields to write, or throws, in which case nothing
  // is amended.
  const change = (changeOf: Change) => async (c: Context) => {
    const { link, organisation } = changeOrganisation(c);
    const sent = await readAttributes(c);
    const row = deliveryBookings(world).find(c.req.param("id"));
    // A booking of another organisation gets the same 404 as one that doesn't exist.
    if (!row || !isOf(organisation)(row)) throw new Refusal(404, "This delivery doesn't exist any more");
    // The version is compared only when the change is really carried out. A repeat with the same
    // key would otherwise be measured against a row that its own first run has changed.
    function carryOut(): void {
      refuseStale(sent.expected_version, row!.version);
      amend<BookingRow>(world, "delivery", row!, changeOf(row!, sent, link.person));
    }
    oncePerRequestKey(c, world, carryOut, sent);
    return c.json({ data: { id: Number(row.id), reference_code: row.reference_code } });
  };

  // Names outside bookingDetails, such as status, are ignored, and a detail that wasn't sent stays
  // as it is. A sent one is trimmed: " AB12 " is kept as "AB12", while "  " or null clears it to
  // null.
  app.patch(
    `${path}/:id`,
    change((_, sent) =>
      Object.fromEntries(
        Object.keys(bookingDetails)
          .filter((name) => name in sent)
          .map((name) => [name, String(sent[name] ?? "").trim() || null]),
      ),
    ),
  );
  app.post(
    `${path}/:id/move`,
    change((row, { window_id }, by) => {
      // Runs after the version check and before the move, so a booking can't be moved to a window
      // that has passed.
      refusePast(row, window_id);
      return movedTo(world, row, window_id, by);
    }),
  );
  app.post(
    `${path}/:id/cancel`,
    change((row, _, by) => cancelled(world, row, by)),
  );
}
