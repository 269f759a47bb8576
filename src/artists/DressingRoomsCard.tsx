/*
 * Turns bookings into rows of a hub card. With `showOccupant` a title reads like `Room 2 · Ann`
 * and the start is a time alone; without it the title is the room and the start carries its day
 * too. An empty occupant leaves no stray dot.
 */
import { useTranslation } from "react-i18next";
import { record, text, type Infer } from "@/kernel/api/record";
import { RecordRow } from "@/kit/display/RecordList";
import { HubCard } from "./HubCard";
import { useHubFormat } from "./hubs/useHubFormat";

/** Times are on the event's clock. */
export const DressingRoomBooking = record({ roomName: text, occupant: text, startsAt: text, endsAt: text });
/**
 * Derived from the record of the same name, so the check and the type change together.
 */
export type DressingRoomBooking = Infer<typeof DressingRoomBooking>;

interface DressingRoomsCardProps {
  bookings?: readonly DressingRoomBooking[];
  showOccupant?: boolean;
  onOpen?: () => void;
}

/** Who has which dressing room, and when; nothing where no room is booked. Needs the `eventShowDay` texts. */
export function DressingRoomsCard({ bookings = [], showOccupant = false, onOpen }: DressingRoomsCardProps) {
  const { t } = useTranslation("eventShowDay");
  const format = useHubFormat();
  // Stands after the hooks, which React needs to run in the same order on every render.
  if (!bookings.length) return null;
  return (
    <HubCard title={t("sheet.dressingRooms")} icon="building" onOpen={onOpen}>
      {bookings.map(({ roomName, occupant, startsAt, endsAt }) => (
        <RecordRow
          key={`${roomName} ${startsAt}`}
          title={showOccupant ? [roomName, occupant].filter(Boolean).join(" · ") : roomName}
          notes={`${showOccupant ? format.time(startsAt) : format.dayTime(startsAt)} – ${format.time(endsAt)}`}
        />
      ))}
    </HubCard>
  );
}
