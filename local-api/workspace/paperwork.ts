// Who has signed an NDA, and the licences of the event and its traders.
import type { Api } from "../api.ts";
import { programmingItems } from "../artists/programme.ts";
import { DAY } from "../clock.ts";
import { toApiDay, toIso } from "../times.ts";
import { addCollection, noNumber, noText, workspaceTable } from "./collection.ts";

const ndaFields = {
  person_name: "",
  organisation: noText,
  email: noText,
  programming_item_id: noNumber,
  signed_on: noText,
  expires_on: noText,
  revoked_at: noText,
  notes: noText,
};

/**
 * The days count from the start of the world, so the examples keep their age whenever it starts:
 * -30 is thirty days before. The third signature ran out two days before the start, which gives
 * the list an expired one.
 */
const ndaSignatures = workspaceTable(ndaFields, ({ startedAt }) => {
  const day = (days: number) => toApiDay(+startedAt + days * DAY);
  const sign = (id: string, person_name: string, organisation: string, signed: number, expires: number) => ({
    id,
    eventId: "101",
    person_name,
    organisation,
    signed_on: day(signed),
    expires_on: day(expires),
  });
  return [
    sign("1", "Harriet Vane", "Tidewater Radio", -30, 60),
    sign("2", "Marek Nowak", "Quayside Brewing", -21, 60),
    sign("3", "Ruby Chandler", "Chandler Film", -120, -2),
  ];
});

/**
 * What the licence routes are given as fields. `verified_at` is missing on purpose: it is added
 * for the table alone and filled in by `onWritten`.
 */
const licenceFields = {
  entity_kind: "event",
  entity_id: noText,
  document_kind: "liquor_license",
  document_number: "PENDING",
  issuing_authority: "",
  jurisdiction: noText,
  issued_at: noText,
  expires_at: noText,
  status: "pending_review",
  notes: noText,
  rejection_reason: noText,
};

const licences = workspaceTable({ ...licenceFields, verified_at: noText }, ({ startedAt }) => {
  const day = (days: number) => toApiDay(+startedAt + days * DAY);
  // Spread first in each trader's row, so that later keys win. The last row uses this to belong to
  // trader "2", and names no status of its own.
  const trader = { eventId: "101", entity_kind: "sales_vendor", entity_id: "1", jurisdiction: "GB" };
  return [
    {
      id: "1",
      eventId: "101",
      document_number: "PL-20418",
      issuing_authority: "Harbour City Council",
      jurisdiction: "GB",
      issued_at: day(-400),
      expires_at: day(330),
      status: "verified",
    },
    {
      ...trader,
      id: "2",
      document_kind: "insurance_certificate",
      document_number: "EA-77120",
      issuing_authority: "Fairholm Mutual",
      expires_at: day(36),
      status: "verified",
      notes: "Renewal is under way",
    },
    {
      ...trader,
      id: "3",
      document_kind: "food_handler_permit",
      document_number: "FH-3391",
      issuing_authority: "Harbour City Council",
      expires_at: day(22),
      status: "rejected",
      rejection_reason: "Made out for another council's area",
    },
    { ...trader, id: "4", entity_id: "2", notes: "The trader sends it this week" },
  ];
});

/**
 * In days, and the sixtieth day still counts as soon.
 */
const SOON = 60;

export function addPaperworkRoutes(api: Api): void {
  const { world } = api;
  addCollection(api, {
    path: "nda-signatures",
    kind: "nda_signature",
    section: "nda_signatures",
    table: ndaSignatures,
    fields: ndaFields,
    // No `refersTo`: it would empty the field once the item is deleted, and the signature would cover the whole event.
    check({ person_name, programming_item_id: itemId, eventId }, { before }) {
      // The item is checked only when it changes. A signature whose item has since been deleted
      // can therefore still be edited, for example to add notes, but it can't be pointed at an
      // item that is missing or belongs to another event.
      const isNew = !!itemId && itemId !== before?.programming_item_id;
      return {
        person_name: !person_name.trim() && "Required",
        programming_item_id:
          isNew && programmingItems(world).find(itemId)?.eventId !== eventId && "Must be one of the event's",
      };
    },
  });
  addCollection(api, {
    path: "compliance-documents",
    kind: "compliance_document",
    section: "compliance",
    table: licences,
    fields: licenceFields,
    // "expiring_soon" is worked out on reading. Days are rounded up, so 36 hours left give 2. Only
    // a verified licence with 0 to 60 days left changes its status: the seeded insurance, 36 days
    // ahead, becomes "expiring_soon", the rejected permit at 22 days stays "rejected", and the
    // event's own licence at 330 stays "verified". Without an expiry date the days are null and
    // the status is left alone.
    also(_, { expires_at, status }) {
      const days = expires_at ? Math.ceil((Date.parse(expires_at) - +world.now()) / DAY) : null;
      const isSoon = status === "verified" && days !== null && days >= 0 && days <= SOON;
      return { days_until_expiry: days, status: isSoon ? "expiring_soon" : status };
    },
    onWritten({ before, after }) {
      // What runs out soon is a verified licence all the same.
      if (after?.status === "expiring_soon") after.status = "verified";
      // Has to follow the line above, or a licence sent back as "expiring_soon" would miss this
      // test. The time is set only on the step into "verified", so editing a licence that already
      // was verified keeps its first date.
      if (after?.status === "verified" && before?.status !== "verified") after.verified_at = toIso(world.now());
    },
  });
}
