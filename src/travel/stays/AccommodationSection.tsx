/*
 * Shows the places where people stay, with the nights, names and guests of each, and in a second
 * tab the held room blocks. Places and stays are read separately and joined by accommodation id
 * while rendering. The row's step, the guest list and its edit action all open the same form
 * through one piece of state, and removing a guest writes an empty stay.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { NotedCell } from "@/kit/table/NotedCell";
import { roomingListWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useSendRegularly } from "@/people/useSendRegularly";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useNamesInShort } from "@/workspace/useNamesInShort";
import { useWorkspace } from "@/workspace/useWorkspace";
import { accommodations, type AccommodationRecord } from "../accommodations";
import { BlocksPanel } from "./blocks/BlocksPanel";
import { PlaceForm } from "./PlaceForm";
import { PlaceGuests } from "./PlaceGuests";
import { RoomingListPanel } from "./RoomingListPanel";
import { StayForm } from "./StayForm";
import { periodOf, type Stay } from "./stays";
import { useStays } from "./useStays";

/**
 * Written over a stay when somebody is taken out of a place. All three fields are cleared
 * together, so no dates are left behind without a place.
 */
const NO_STAY = { accommodationId: null, checkInDate: null, checkOutDate: null };
/**
 * How many names the people column asks for before the rest are put in short.
 */
const SHOWN_NAMES = 2;

/** Where artists and crew stay, or as another view the rooms that are held at hotels. */
export function AccommodationSection() {
  const { t } = useTranslation("eventHotelBlocks", { keyPrefix: "views" });
  const { sectionName } = useWorkspace();
  return (
    <DashboardSectionShell
      title={sectionName("accommodation")}
      tabsLabel={t("label")}
      tabsParameter="view"
      tabs={[
        { value: "hotels", label: t("hotels"), content: <PlacesList /> },
        { value: "blocks", label: t("blocks"), content: <BlocksPanel /> },
      ]}
    />
  );
}

function PlacesList() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const format = useFormat();
  const inShort = useNamesInShort();
  const { eventId, canManage, canExport } = useWorkspace();
  const places = useCollection(accommodations);
  // Renamed because place means an accommodation record in the rest of this component.
  const { stays, unread, place: placeSomebody } = useStays();
  const regularly = useSendRegularly(eventId, "rooming_list");
  // Undefined keeps the form closed. A place id alone opens it to place somebody new there; with a
  // stay it opens to change that one.
  const [placed, setPlaced] = useState<{ placeId: string; stay?: Stay }>();
  // Waits until the places have been read, so the walkthrough isn't enabled over a list that is
  // still loading.
  useWalkthrough(roomingListWalkthrough, { enabled: places.isSuccess });
  // Both ids must be of the same type, as they are compared strictly. The columns and the expanded
  // row all use this, so they agree on who is at a place.
  const staysAt = ({ id }: AccommodationRecord) => stays.filter(({ accommodationId }) => accommodationId === id);

  function period(place: AccommodationRecord) {
    // Nothing is found when no period can be made of the stays, and the cell then shows a dash
    // rather than zero nights.
    const found = periodOf(staysAt(place));
    if (!found) return "—";
    return (
      <NotedCell notes={format.dayRange(found.first, found.last)}>{t("nightCount", { count: found.nights })}</NotedCell>
    );
  }

  function names(place: AccommodationRecord) {
    const all = staysAt(place).map(({ name }) => name);
    // Answers before shortening, so a place without guests reads as such instead of as an empty
    // cell.
    if (!all.length) return t("nobody");
    return inShort(all, SHOWN_NAMES);
  }

  return (
    <ListSection
      of={accommodations}
      unread={unread}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "building", title: t("emptyTitle"), hint: t("emptyBody") }}
      secondaryActions={[canExport && regularly.action]}
      add={t("add")}
      form={(place, { onClose }) => <PlaceForm place={place} onClose={onClose} />}
      stepsOf={({ id }) => [{ label: t("placeHere"), onClick: () => setPlaced({ placeId: id }) }]}
      removal={({ name }) => ({
        title: t("deleteTitle"),
        message: t("deleteMessage", { name }),
        notice: t("toasts.removed"),
      })}
      columns={[
        {
          key: "name",
          title: t("name"),
          sortable: true,
          width: "minmax(220px, 3fr)",
          render: ({ name, address }) => (
            <NotedCell notes={address}>
              <span className="tw:font-medium tw:text-ink">{name}</span>
            </NotedCell>
          ),
        },
        {
          key: "type",
          title: t("type"),
          sortable: true,
          // Anything but a hotel gets the home icon. A type without a translation is shown as it
          // is stored, since the second argument is the fallback text.
          render: ({ type }) => (
            <Badge
              variant="tertiary"
              iconName={type === "hotel" ? "building" : "home"}
              text={t(`types.${type}`, type)}
            />
          ),
        },
        { key: "nights", title: t("nights"), width: "minmax(150px, 1.5fr)", render: period },
        {
          key: "people",
          title: t("people"),
          width: "minmax(200px, 2.5fr)",
          isMobileSummary: true,
          render: names,
        },
      ]}
      getExpandedContent={(place) => (
        <PlaceGuests
          place={place}
          stays={staysAt(place)}
          mayEdit={canManage}
          onPlace={() => setPlaced({ placeId: place.id })}
          onEdit={(stay) => setPlaced({ placeId: place.id, stay })}
          onRemove={(stay) => void placeSomebody(stay, NO_STAY).catch(() => {})}
        />
      )}
    >
      <RoomingListPanel eventId={eventId} canManage={canManage} />
      {placed && <StayForm {...placed} onClose={() => setPlaced(undefined)} />}
      {regularly.dialog}
    </ListSection>
  );
}
