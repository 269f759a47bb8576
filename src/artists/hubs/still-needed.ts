/*
 * Works out what an act still lacks: each possible gap gets a count under its code, and those that
 * count zero are dropped, in the order written here.
 */
import type { TravelReservation } from "@/travel/travel-reservations";
import { openSections } from "../advancing/advance-state";
import type { Advance } from "../advancing";
import { travelFacts } from "../acts/module-facts";
import type { ArtistBooking } from "../artists";
import type { TimeSlotRecord } from "../programming-items";

interface Known {
  artist: ArtistBooking;
  sets: readonly TimeSlotRecord[];
  journeys: readonly TravelReservation[];
  advance?: Advance;
  lateTasks: number;
}

/** What is missing for an act, by the texts that name it: `eventHubs:performer.missing`. */
export function stillNeeded({ artist, sets, journeys, advance, lateTasks }: Known): { code: string; count: number }[] {
  // A skipped section means that nothing is expected there, so a pending hotel is no gap once
  // `accommodation` is skipped. Without an advance nothing is skipped.
  const isSkipped = (key: string) => !!advance?.sections.some((each) => each.sectionKey === key && each.skipped);
  const hasContact = !!advance?.collaborators.length || !!artist.primaryContactName || !!artist.primaryContactEmail;
  // Yes-or-no gaps count as 1 or 0. An act without sets lacks both `set_time` and `stage`, as
  // `some` finds nothing in an empty list.
  const counts = {
    advance_sections: advance ? openSections(advance).length : 0,
    set_time: Number(!sets.length),
    stage: Number(!sets.some(({ stageId, venueLabel }) => stageId || venueLabel)),
    travel: Number(!journeys.length && !isSkipped("arrival_departure")),
    hotel: Number(travelFacts(artist).stay === "pending" && !isSkipped("accommodation")),
    contact: Number(!hasContact),
    overdue_tasks: lateTasks,
  };
  return Object.entries(counts).flatMap(([code, count]) => (count ? { code, count } : []));
}
