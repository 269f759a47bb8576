import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { describeLogisticsFailure } from "@/workspace/describe-failure";

const RoomingHotel = record({ id, name: text, guests: number });

/** An act or a member of the crew at a hotel, with what the hotel is told of their rooms. */
export const RoomingGuest = record({
  guestKind: textOr("crew"),
  guestId: id,
  name: text,
  people: number,
  arrivalDate: optional(text),
  departureDate: optional(text),
  nights: number,
  roomType: optional(text),
  /** Null while nobody has said how many. */
  rooms: optional(number),
  hotelNotes: optional(text),
  /** 0 until room details have been saved. */
  detailsVersion: number,
});
export type RoomingGuest = Infer<typeof RoomingGuest>;

const pathOf = (eventId: string) => `event/${eventId}/rooming-lists`;
const meta = { follows: ["talent_booking", "crew", "accommodation"] };

export const roomingHotelsQuery = (eventId: string) => ({
  ...listQuery({ path: pathOf(eventId), of: RoomingHotel }),
  meta,
});

export const roomingListQuery = (eventId: string, hotelId: string) => ({
  ...listQuery({ path: `${pathOf(eventId)}/${hotelId}`, of: RoomingGuest }),
  meta,
});

/** Until somebody says how many, two share a room. */
export const roomsOf = ({ rooms, people }: Pick<RoomingGuest, "rooms" | "people">): number =>
  rooms ?? Math.ceil(people / 2);

export type RoomDetails = Pick<RoomingGuest, "roomType" | "rooms" | "hotelNotes">;

/** What a typed form says of a room: blank texts and no rooms are nothing. */
export const roomDetailsBody = ({ roomType, rooms, hotelNotes }: RoomDetails) => ({
  room_type: roomType?.trim() || null,
  rooms: rooms || null,
  hotel_notes: hotelNotes?.trim() || null,
});

export function useSetRoomDetails(eventId: string, hotelId: string) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "roomingList.toasts" });
  return useWrite({
    write: ({ guest, details }: { guest: RoomingGuest; details: RoomDetails }, attempt) =>
      apiClient.patch(
        `${pathOf(eventId)}/${hotelId}/guests/${guest.guestKind}/${guest.guestId}`,
        {
          ...roomDetailsBody(details),
          ...(guest.detailsVersion > 0 && { expected_version: guest.detailsVersion }),
        },
        attempt,
      ),
    refreshes: { path: pathOf(eventId) },
    success: t("saved"),
    failure: describeLogisticsFailure,
  });
}
