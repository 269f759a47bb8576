// Whoever is taken off and then booked again, under the same name, has what was agreed and planned with them.
import { travelReservations } from "../travel/reservations.ts";
import { bookPerformer } from "../venue-operations/offers/offers.ts";
import { changeOffer, isAgreed, offersAt } from "../venue-operations/offers.ts";
import { announce, deletedFrom, versionsOf, whenChanged } from "../workspace/changes.ts";
import { amend } from "../workspace/collection.ts";
import { tasks } from "../workspace/tasks.ts";
import type { World } from "../world.ts";
import { moduleOfKind } from "../../src/artists/document-kinds.ts";
import { followBooking } from "./advance-writes.ts";
import { ADVANCE, advances, type AdvanceRow } from "./advances.ts";
import { agentPapers, PAPER } from "./agent-papers.ts";
import { isAboutAct, isBookedAgain, type ArtistRow } from "./artists.ts";
import { CONTRACT, contracts } from "./contracts.ts";
import { documentFilings, documents, type FilingRow } from "./documents.ts";
import { HIRE_NEED, hireNeeds } from "./hire/records.ts";
import { followRider } from "./hire/riders.ts";

/** As it is filed, or else as its kind says, which counts only until somebody files it. */
const sectionOf = (world: World, { section_key, document_id }: FilingRow): string | null =>
  section_key ?? moduleOfKind(documents(world).find(document_id)?.ai_document_type) ?? null;

// A new booking looks for deleted ones of its event that it stands for, and what still names them
// is moved over to its own id, one kind of record after another.
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  // A row before means a mere change, and no row after means a removal, so only a newly made
  // booking gets past here.
  if (before || !after) return;
  const { eventId } = after;
  const bookings = deletedFrom<ArtistRow>(world, "talent_booking", eventId).filter((gone) =>
    isBookedAgain(world, gone, after),
  );
  // An act can have been taken off more than once, so the ids of all matching bookings count. They
  // become numbers because the other records keep talent_booking_id as a number.
  const earlier = bookings.map(({ id }) => Number(id));
  if (!earlier.length) return;
  const now = { talent_booking_id: Number(after.id) };

  // Offers that were declined, expired or withdrawn stay with the old booking. The others get the
  // new id before bookPerformer runs for those already agreed.
  for (const offer of offersAt(world, eventId)) {
    const isOpen = !/^(declined|expired|withdrawn)$/.test(offer.status);
    if (!isOpen || !earlier.includes(offer.talent_booking_id ?? 0)) continue;
    changeOffer(world, offer, now, user);
    if (isAgreed(offer)) bookPerformer(world, offer, user);
  }
  for (const need of hireNeeds(world).all((each) => earlier.includes(each.talent_booking_id ?? 0)))
    amend(world, HIRE_NEED, need, now, user);
  for (const paper of agentPapers(world).all((each) => earlier.includes(each.talent_booking_id ?? 0)))
    amend(world, PAPER, paper, now, user);
  const isTheirs = (kind: string, id: string | null) => isAboutAct(kind) && earlier.includes(Number(id));
  // The section is written down with the move, so one that only followed from the document's kind
  // now stands on the filing itself.
  for (const filing of documentFilings(world).all((each) => isTheirs(each.subject_kind, each.subject_ref)))
    amend(world, "document_subject", filing, { subject_ref: after.id, section_key: sectionOf(world, filing) }, user);
  for (const task of tasks(world).all((each) => isTheirs(each.subject_kind, each.subject_id)))
    amend(world, "task", task, { subject_id: after.id }, user);
  // The advance went with the booking, so it is taken from the deleted rows, the last match if
  // there are several.
  const advance = deletedFrom<AdvanceRow>(world, ADVANCE, eventId).findLast((row) =>
    earlier.includes(row.talent_booking_id),
  );
  // The row returns under its old id with a version one higher, 4 after 3, unless a row with that
  // id is already there.
  if (advance && !advances(world).find(advance.id)) {
    const row = advances(world).add({ ...advance, ...now, version: advance.version + 1 });
    announce(world, ADVANCE, { after: row }, user);
    // Their rooms were given up with the booking.
    const { accommodation_id, custom_accommodation, check_in_date, check_out_date } = bookings.at(-1)!;
    const stay = { accommodation_id, custom_accommodation, check_in_date, check_out_date };
    // The "before" is made up: the new booking with the old stay. If the old room was 7 and the
    // new booking has none, followBooking sees a change from 7 to null and nothing else.
    followBooking(world, { before: { ...after, ...stay }, after }, user);
    followRider(world, row);
  }
  // These rows no longer name a booking, so their earlier versions must tell whose they were. One
  // that names another booking by now is left alone.
  for (const [kind, table] of [
    [CONTRACT, contracts],
    ["travel_reservation", travelReservations],
  ] as const)
    for (const row of table(world).all((each) => each.eventId === eventId && each.talent_booking_id === null)) {
      const wasTheirs = versionsOf(world, kind, row).some(({ record }) =>
        earlier.includes((record as typeof row).talent_booking_id ?? 0),
      );
      if (wasTheirs) amend<typeof row>(world, kind, row, now, user);
    }
});
