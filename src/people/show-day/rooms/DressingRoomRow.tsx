/*
 * Draws one dressing room as a list item: its name, stage and capacity, then its bookings with
 * their times, occupants and warnings. It holds no state and writes nothing; each button or menu
 * entry calls back into actions. Without actions the same row is shown for reading only.
 */
import { Button } from "@/kit/actions/Button";
import { RowMenu } from "@/kit/actions/Actions";
import { Badge } from "@/kit/badges/Badge";
import { StatusDot } from "@/kit/badges/StatusDot";
import { NamedItem } from "@/kit/layout/NamedItem";
import { NotedCell } from "@/kit/table/NotedCell";
import type { DressingRoom, RoomBooking } from "./dressing-rooms";
import { useShowDayLabels } from "../useShowDayLabels";

interface RoomActions {
  /** Changes this booking, or makes a new one. */
  onBook: (booking?: RoomBooking) => void;
  /**
   * Asked for from the booking's own menu, whereas onEdit and onRemove concern the room itself.
   */
  onCancel: (booking: RoomBooking) => void;
  onEdit: () => void;
  onRemove: () => void;
}

interface DressingRoomRowProps {
  room: DressingRoom;
  /**
   * Expected to be narrowed to this room and one day already, as the row filters nothing. An empty
   * list is shown as free all day, so passing one before the bookings have loaded would mislead.
   */
  bookings: RoomBooking[];
  /** Left out for who may only look. */
  actions?: RoomActions;
}

/**
 * The presence of actions is the sole switch for the controls, for the room and for each booking
 * alike; there is no separate flag for the right to manage.
 */
export function DressingRoomRow({ room, bookings, actions }: DressingRoomRowProps) {
  const { t, clocks } = useShowDayLabels();
  // The button for a new booking wraps onBook in an arrow function. Handed over directly, it would
  // receive the click event as its first argument, which would then be taken for an existing
  // booking. A room without stageName is noted as shared by the site, and a capacity of null or 0
  // leaves that note out. The overlap badge needs at least one entry in clashesWith.
  return (
    <NamedItem as="li" aria-label={room.name} className="tw:py-2.5">
      <div className="tw:flex tw:items-start tw:gap-2.5">
        {room.stageColour && <StatusDot shape="square" color={room.stageColour} className="tw:mt-1.5" />}
        <div className="tw:min-w-0 tw:grow">
          <NotedCell
            notes={[
              room.stageName || t("dressingRooms.sharedBySite"),
              room.capacity ? t("dressingRooms.capacity", { people: room.capacity }) : null,
            ]}
          >
            <span className="tw:font-medium">{room.name}</span>
          </NotedCell>
        </div>
        {actions && (
          <>
            <Button size="xs" variant="tertiary" className="tw:shrink-0" onClick={() => actions.onBook()}>
              {t("dressingRooms.bookThis")}
            </Button>
            <RowMenu
              name={room.name}
              actions={[
                { label: t("actions.edit"), onClick: actions.onEdit },
                { label: t("actions.remove"), variant: "danger", onClick: actions.onRemove },
              ]}
            />
          </>
        )}
      </div>
      {!bookings.length && (
        <p className="tw:mt-1 tw:mb-0 tw:text-sm tw:text-ink-soft">{t("dressingRooms.freeAllDay")}</p>
      )}
      <ul>
        {bookings.map((booking) => (
          <li key={booking.id} className="tw:mt-1 tw:flex tw:items-start tw:gap-2.5 tw:text-sm">
            <div className="tw:flex tw:min-h-7 tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
              <span className="tw:tabular-nums">{clocks(booking)}</span>
              <span className="tw:min-w-0 tw:wrap-anywhere">{booking.occupant}</span>
              {booking.source === "orin" && <Badge size="small" variant="orin" text={t("dressingRooms.fromOrin")} />}
              {booking.clashesWith.length > 0 && (
                <Badge size="small" variant="danger" iconName="warning" text={t("dressingRooms.overlaps")} />
              )}
            </div>
            {actions && (
              <RowMenu
                name={booking.occupant}
                actions={[
                  { label: t("dressingRooms.change"), onClick: () => actions.onBook(booking) },
                  {
                    label: t("dressingRooms.cancelBooking"),
                    variant: "danger",
                    // Passes the booking along because one set of actions serves every booking in
                    // the room.
                    onClick: () => actions.onCancel(booking),
                  },
                ]}
              />
            )}
          </li>
        ))}
      </ul>
    </NamedItem>
  );
}
