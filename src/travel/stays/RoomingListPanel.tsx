/*
 * Lets the organisers read an event's rooming list hotel by hotel, correct room details and share
 * the list by link. RoomingListPanel loads the hotels and settles which one is on show;
 * HotelGuests then loads that hotel's guests and links and opens the two dialogs. Whether the
 * share dialog is open is kept in the panel, because its button sits in the card's header while
 * the dialog needs the hotel's own data.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { useStaying } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sum } from "@/kit/charts/figures";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { roomingListWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useShareLinks } from "../share-links/share-links";
import { ShareLinkList } from "../share-links/ShareLinkList";
import { RoomDetailsDialog } from "./RoomDetailsDialog";
import { roomingHotelsQuery, roomingListQuery, roomsOf, useSetRoomDetails, type RoomingGuest } from "./rooming-list";
import { RoomingShareDialog } from "./RoomingShareDialog";

interface RoomingListPanelProps {
  eventId: string;
  /**
   * Gates the share and edit buttons and the advice in the empty states; the list can be read
   * without it.
   */
  canManage: boolean;
}

/** Who stays at each hotel, as the hotel is told. */
export function RoomingListPanel({ eventId, canManage }: RoomingListPanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "roomingList" });
  const hotels = useQuery(roomingHotelsQuery(eventId));
  // Holds only an explicit choice. Until there is one, or when the chosen hotel is no longer in
  // the data, the hotel with the most guests is shown: with 12, 40 and 7 guests, the one with 40.
  // `toSorted` sorts a copy, because the array belongs to the query cache and must not be
  // reordered.
  const [chosen, setChosen] = useState<string>();
  const [isSharing, setSharing] = useState(false);
  // The fullest one is what people come for.
  const hotel =
    hotels.data?.find(({ id }) => id === chosen) ?? hotels.data?.toSorted((a, b) => b.guests - a.guests).at(0);
  // Undefined until the hotels have loaded. The `!` on it below holds because `hotel` can only be
  // found in loaded data.
  const options = hotels.data?.map(({ id, name, guests }) => ({
    value: id,
    label: t("hotelOption", { name, guests }),
  }));

  return (
    <Card
      title={t("title")}
      subtitle={t("subtitle")}
      data-walkthrough={roomingListWalkthrough.anchors.list}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        canManage &&
        hotel && (
          <Button variant="tertiary" onClick={() => setSharing(true)}>
            {t("share")}
          </Button>
        )
      }
    >
      <LoadState
        of={hotels}
        failedTitle={t("loadError")}
        empty={
          <EmptyState iconName="building" title={t("noHotelsTitle")} description={canManage && t("noHotelsBody")} />
        }
      >
        {() =>
          hotel && (
            <>
              <Select
                ariaLabel={t("hotel")}
                className="tw:md:max-w-96"
                options={options!}
                value={options!.find(({ value }) => value === hotel.id)}
                onChange={(option) => setChosen(option?.value)}
              />
              <HotelGuests
                key={hotel.id}
                {...{ eventId, canManage, hotel, isSharing }}
                onShared={() => setSharing(false)}
              />
            </>
          )
        }
      </LoadState>
    </Card>
  );
}

interface HotelGuestsProps extends RoomingListPanelProps {
  hotel: { id: string; name: string };
  isSharing: boolean;
  onShared: () => void;
}

/**
 * The panel keys this by hotel id, so choosing another hotel mounts it afresh. Without the key,
 * `editedId` would carry over from one hotel to the next.
 */
function HotelGuests({ eventId, canManage, hotel, isSharing, onShared }: HotelGuestsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "roomingList" });
  const format = useFormat();
  // Also what the room dialog's `readAgain` refetches, so looking for others' changes renews the
  // list on show as well. If the guest is gone by then, `readAgain` gives undefined and the dialog
  // falls back to the guest it was opened with.
  const guests = useQuery(roomingListQuery(eventId, hotel.id));
  // Links are tied to this one hotel by `accommodationId`, so the list below and the share dialog
  // both concern the hotel on show.
  const { links, share, revoke } = useShareLinks(eventId, { kind: "rooming_list", accommodationId: hotel.id });
  const setDetails = useSetRoomDetails(eventId, hotel.id);
  // Asked separately from `canManage`: somebody may be able to share the list and still not be
  // offered to include phone numbers and emails.
  const canShareContacts = useMay("event.manage");
  // Keeps the id and not the guest, so that after a refetch the dialog is given the current record
  // and not a copy from when the button was pressed.
  const [editedId, setEdited] = useState<string>();
  // Kind and id together, because an id alone need not be unique across kinds. A performer with id
  // 7 becomes `performer-7`. It serves as React key and as the handle for editing, so both must go
  // through here.
  const idOf = ({ guestKind, guestId }: RoomingGuest) => `${guestKind}-${guestId}`;
  const edited = useStaying(
    guests.data?.find((guest) => idOf(guest) === editedId),
    editedId,
  );

  // Needs both dates. With only one known, the row says that dates are missing and leaves out the
  // nights too, rather than showing half a stay.
  const stayOf = ({ arrivalDate, departureDate, nights }: RoomingGuest) =>
    arrivalDate && departureDate
      ? t("stay", { arrival: format.venueDay(arrivalDate), departure: format.venueDay(departureDate), nights })
      : t("datesMissing");

  return (
    <>
      <LoadState
        of={guests}
        failedTitle={t("loadError")}
        empty={
          <EmptyState title={t("noGuestsTitle", { hotel: hotel.name })} description={canManage && t("noGuestsBody")} />
        }
      >
        {(all) => (
          <div>
            <p className="tw:font-medium">
              {t("totals", { people: sum(all.map(({ people }) => people)), rooms: sum(all.map(roomsOf)) })}
            </p>
            <RecordList>
              {all.map((guest) => (
                <RecordRow
                  key={idOf(guest)}
                  title={guest.name}
                  isStacked
                  notes={[
                    [t(`guestKinds.${guest.guestKind}`), t("people", { people: guest.people }), stayOf(guest)].join(
                      " · ",
                    ),
                    [guest.roomType ?? t("roomTypeMissing"), t("rooms", { rooms: roomsOf(guest) })].join(" · "),
                    guest.hotelNotes,
                  ]}
                >
                  {canManage && (
                    <Button size="sm" variant="tertiary" onClick={() => setEdited(idOf(guest))}>
                      {t("editRoom")}
                    </Button>
                  )}
                </RecordRow>
              ))}
            </RecordList>
          </div>
        )}
      </LoadState>
      <Part title={t("linksTitle")}>
        <LoadState of={links}>
          {(all) => (
            <ShareLinkList
              links={all}
              canManage={canManage}
              isRevoking={revoke.isPending}
              onRevoke={revoke.start}
              formatDate={(date) => format.day(date)}
            />
          )}
        </LoadState>
      </Part>
      {edited && (
        <RoomDetailsDialog
          guest={edited}
          readAgain={async () => (await guests.refetch()).data?.find((guest) => idOf(guest) === editedId)}
          onSave={(guest, details) => setDetails({ guest, details })}
          onClose={() => setEdited(undefined)}
        />
      )}
      {isSharing && (
        <RoomingShareDialog
          hotelName={hotel.name}
          canShareContacts={canShareContacts}
          onShare={share}
          onClose={onShared}
        />
      )}
    </>
  );
}
