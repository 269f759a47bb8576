// Whom a document names, and the event hasn't booked yet.
import { isDayOf } from "../events/event-rules.ts";
import { amend, enter } from "../workspace/collection.ts";
import { onApproval, proposeToTeam } from "../workspace/proposals.ts";
import { artistFields, artists } from "./artists.ts";
import { termsIn, toBooking } from "./booking-terms.ts";
import { writeDay, writeMoney } from "./contract-parties.ts";
import { onDocumentRead } from "./document-files.ts";
import { documentFilingFields, documentFilings } from "./documents.ts";

/**
 * This one text ties the proposal's action to the handler in `onApproval`, so both must use it.
 */
const ADD_ACT = "add_act";

/**
 * The payload that waits between suggestion and approval. The handler casts it back without a
 * check, so both ends must keep to this shape.
 */
interface Found {
  name: string;
  documentId: number;
  booking: Partial<typeof artistFields>;
}

/** Orin suggests to add the artist that a document is about, with what it says of the deal. */
onDocumentRead((world, document, text) => {
  const { eventId, title: label } = document;
  const name = /^(?:artist|performer|act):\s*(\S.*)$/im.exec(text)?.[1]?.trim();
  // A function and not a value, because `stillHolds` needs the answer anew: somebody may add the
  // act by hand while the suggestion waits. Upper and lower case count as the same name.
  const isMissing = () =>
    !artists(world).all((act) => act.eventId === eventId && act.display_name.toLowerCase() === name?.toLowerCase())
      .length;
  if (!name || !isMissing()) return;
  // The day is taken out of the terms, so that it reaches the booking only after the check against
  // the event.
  const { show_date: day, ...terms } = termsIn(text);
  // It may be the contract of another show.
  const show_date = day && isDayOf(world.events.find(eventId)!, day) ? day : undefined;
  const booking = toBooking({ ...terms, show_date });
  const payload = { name, documentId: Number(document.id), booking } satisfies Found;
  const fee = terms.fee && writeMoney(terms.fee.amount_cents, terms.fee.currency);
  const facts = [fee && `a fee of ${fee}`, writeDay(show_date)].filter(Boolean).join(", ");
  proposeToTeam(world, eventId, {
    kind: ADD_ACT,
    title: `Add ${name} to your artists`,
    summary: `Nobody of that name is on this event yet. Their booking starts with what the document says${facts && `: ${facts}`}.`,
    action: ADD_ACT,
    section: "artists",
    stillHolds: isMissing,
    payload,
    evidence: [{ label, entity_kind: "document", entity_id: payload.documentId }],
  });
});

onApproval(ADD_ACT, (world, { eventId, payload }, { user }) => {
  const { name, documentId: document_id, booking } = payload as unknown as Found;
  // The order matters: the document's terms replace the defaults, and the event and name replace
  // both. The clone keeps nested defaults from being shared between bookings.
  const fields = { ...structuredClone(artistFields), ...booking, eventId, display_name: name };
  // The booking has to be entered first, since its new id is what the document is then filed
  // under.
  const subject = { subject_kind: "artist", subject_ref: enter(world, "talent_booking", artists, fields, user).id };
  const [filed] = documentFilings(world).all((row) => row.document_id === document_id);
  if (filed) amend<typeof filed>(world, "document_subject", filed, subject, user);
  else
    enter(
      world,
      "document_subject",
      documentFilings,
      { ...documentFilingFields, eventId, document_id, ...subject },
      user,
    );
});
