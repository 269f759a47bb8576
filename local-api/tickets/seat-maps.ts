/*
 * Holds the seat maps of events, each with its drawing as JSON text and perhaps a picture, and
 * starts with one example.
 */
import { table } from "../table.ts";

export interface SeatMapRow {
  id: string;
  eventId: string;
  name: string;
  /** The creator's document, as JSON text. */
  data: string | null;
  image: string | null;
  venueId: string | null;
}

/**
 * Makes 2 * 16 + 3 * 16 = 80 seats.
 */
const balcony = [
  { name: "Front balcony", rows: 2, seats: 16 },
  { name: "Rear balcony", rows: 3, seats: 16 },
];

export const seatMaps = table<SeatMapRow>(() => [
  {
    id: "501",
    eventId: "101",
    name: "Balcony seats",
    data: JSON.stringify({ sections: balcony }),
    image: null,
    venueId: null,
  },
]);
