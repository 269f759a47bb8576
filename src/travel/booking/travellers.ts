/*
 * Turns a travel search into blank forms for its travellers, and the filled forms into the body of
 * a request to hold an offer. newTravellers makes the draft from the numbers of people searched
 * for, and toHoldRequest later reads that draft without changing it. Hotels and flights share the
 * draft, but each sends a different part of it.
 */
import type { TravelSearchState } from "./search-state";

export interface Traveller {
  /** "adult", "child" or "infant". */
  type: string;
  /** The number of the room that a hotel's guest sleeps in. */
  room: number;
  first_name: string;
  middle_name: string;
  last_name: string;
  email: string;
  phone: string;
  birthday: string;
  gender: string;
  remarks: string;
  document: { number: string };
  loyalty_programs: { airline_code: string; program_number: string }[];
}

export interface Contact {
  first_name: string;
  last_name: string;
  email: string;
  phone: string;
}

export interface TravellersDraft {
  travellers: Traveller[];
  holder: Contact;
  purpose: string;
  notes: string;
  voucher: string;
  beds: number[];
}

/**
 * The spread in `many` is shallow, so all new travellers share this one document object and this
 * one list. An edit must put a new object in their place; changing them directly would change
 * every traveller.
 */
const NOBODY: Omit<Traveller, "type" | "room"> = {
  first_name: "",
  middle_name: "",
  last_name: "",
  email: "",
  phone: "",
  birthday: "",
  gender: "",
  remarks: "",
  document: { number: "" },
  loyalty_programs: [],
};

const many = (count: number, type: string, room = 1): Traveller[] =>
  Array.from({ length: count }, () => ({ ...NOBODY, type, room }));

/** One traveller for each who was searched for. */
export function newTravellers(isHotel: boolean, search: TravelSearchState, holder: Contact): TravellersDraft {
  const { rooms, passengers } = search;
  // Rooms count from 1. Two adults and a child in the first room and one adult in the second give
  // rooms 1, 1, 1, 2. Only the number of children is used, not their ages.
  const travellers = isHotel
    ? rooms.flatMap(({ adults, childrenAges }, room) => [
        ...many(adults, "adult", room + 1),
        ...many(childrenAges.length, "child", room + 1),
      ])
    : [
        ...many(passengers.adults, "adult"),
        ...many(passengers.childrenAges.length, "child"),
        ...many(passengers.infants, "infant"),
      ];
  return { travellers, holder, purpose: "", notes: "", voucher: "", beds: [] };
}

/** What holds an offer's price. */
export type TravelHoldRequest = ReturnType<typeof toHoldRequest>;

export function toHoldRequest(isHotel: boolean, offerRef: string, draft: TravellersDraft) {
  const { travellers, holder, purpose, notes, voucher, beds } = draft;
  // Guests send just four fields. Passengers send all but room and remarks, with a blank document
  // number as {} and blank loyalty programmes left out. The bed ids are sorted in a copy, and left
  // out when none is chosen.
  const people = isHotel
    ? {
        guests: travellers.map(({ room, first_name, last_name, remarks }) => ({
          room,
          first_name,
          last_name,
          remarks,
        })),
        ...(beds.length && { bed_type_ids: beds.toSorted((a, b) => a - b) }),
      }
    : {
        passengers: travellers.map(({ room: _room, remarks: _remarks, document, loyalty_programs, ...person }) => ({
          ...person,
          document: document.number.trim() ? document : {},
          loyalty_programs: loyalty_programs.filter(({ program_number }) => program_number.trim()),
        })),
      };
  return {
    offer_ref: offerRef,
    organisation: { purpose, notes },
    voucher_code: voucher,
    holder: { ...holder, phone: holder.phone.trim() },
    ...people,
  };
}
