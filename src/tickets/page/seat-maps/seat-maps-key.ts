/**
 * Builds the seat-map list's query key, which single maps extend with their id.
 */
export const seatMapsKey = (eventId: string) => ["event-seat-maps", eventId] as const;
