/*
 * Lists an event's seat maps and starts creating, editing and deleting them. The dialog itself
 * belongs to the parent, which learns through `onOpen` which map to show and passes the open key
 * back. Drafts left by that dialog decide what is offered here: an unfinished new map brings a
 * notice and a question before another is begun, and a map with unsaved changes gets a different
 * label on its edit button.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { ActionModal } from "@/kit/dialogs/ActionModal";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { eventTicketsInventoryWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { sentenceList } from "@/kit/values/sentence-list";
import { sentenceGap } from "@/kit/values/sentences";
import { refreshInventory } from "../../inventory-queries";
import { deleteSeatMap, fetchSeatMaps, type SeatMap } from "../../seating/seat-map-service";
import { SeatMapNotice } from "../../SeatMapNotice";
import { fullTypeName } from "../../slot-groups";
import type { TicketType } from "../../ticket-type";
import { CreateButton, InventoryCard, InventoryEmpty } from "../InventoryCard";
import { seatMapsKey } from "./seat-maps-key";
import { NEW_MAP, useUnsavedSeatMaps } from "./useUnsavedSeatMaps";

interface SeatMapsSectionProps {
  event: Event;
  /** Its ticket and table types, once they are known. */
  types: TicketType[] | undefined;
  /** The map whose dialog is open. */
  openKey: string | undefined;
  onOpen: (mapKey: string) => void;
}

export function SeatMapsSection({ event, types, openKey, onOpen }: SeatMapsSectionProps) {
  const eventId = event.id;
  const { t } = useTranslation("events");
  // The list's key is also the start of the key under which the dialog loads a single map.
  const maps = useQuery({ queryKey: seatMapsKey(eventId), queryFn: () => fetchSeatMaps(eventId) });
  const { hasUnsavedSeatMap, clearUnsavedSeatMap } = useUnsavedSeatMaps(eventId);
  const [isAsking, setAsking] = useState(false);
  // Hidden while the dialog for a new map is open, because that dialog writes its draft during
  // editing. Closing it changes `openKey`, and the draft is then looked up again in the new
  // render.
  const hasNewWork = openKey !== NEW_MAP && hasUnsavedSeatMap(NEW_MAP);

  // "new" discards the draft and opens a blank map, "continue" opens the dialog with the draft,
  // and "cancel" just closes the question.
  function answer(choice: string) {
    setAsking(false);
    // Must come before onOpen: the dialog reads the draft once, for its first state, and would
    // otherwise start with the old work.
    if (choice === "new") clearUnsavedSeatMap(NEW_MAP);
    if (choice !== "cancel") onOpen(NEW_MAP);
  }

  return (
    <InventoryCard
      title={t("eventTickets.seatMapsTitle")}
      icon="all"
      anchor={eventTicketsInventoryWalkthrough.anchors.seatMaps}
      count={maps.data?.length}
      actions={
        <CreateButton
          label={t("ticket.seatMap.createSeatMap")}
          onClick={() => (hasNewWork ? setAsking(true) : onOpen(NEW_MAP))}
        />
      }
    >
      {hasNewWork && (
        <Callout className="tw:mx-4 tw:mb-4 tw:md:mx-5">
          <span>
            {t("ticket.seatMap.unsavedSeatMap")}
            {sentenceGap()}
            <button
              type="button"
              className="tw:font-medium tw:text-accent tw:underline"
              onClick={() => onOpen(NEW_MAP)}
            >
              {t("ticket.seatMap.continue")}
            </button>
          </span>
        </Callout>
      )}
      {!!maps.data?.length && types && (
        <SeatMapNotice event={event} types={types} className="tw:mx-4 tw:mb-4 tw:md:mx-5" />
      )}
      <LoadState
        of={maps}
        empty={<InventoryEmpty title={t("ticket.seatMap.emptyTitle")} description={t("ticket.seatMap.emptyMessage")} />}
      >
        {(rows) => <SeatMapsTable eventId={eventId} types={types} maps={rows} onOpen={onOpen} />}
      </LoadState>
      <ActionModal
        isOpen={isAsking}
        header={t("ticket.seatMap.unsavedSeatMapAlert")}
        content={t("ticket.seatMap.unsavedSeatMap")}
        actions={[
          { value: "cancel", label: t("common:cancel") },
          { value: "new", label: t("ticket.seatMap.createNew") },
          { value: "continue", label: t("ticket.seatMap.continue"), variant: "primary" },
        ]}
        onAction={answer}
        onClose={() => answer("cancel")}
      />
    </InventoryCard>
  );
}

/**
 * Takes these two props from the section, so their types can't drift apart.
 */
interface SeatMapsTableProps extends Pick<SeatMapsSectionProps, "types" | "onOpen"> {
  eventId: string;
  maps: SeatMap[];
}

function SeatMapsTable({ eventId, types, maps, onOpen }: SeatMapsTableProps) {
  const { t } = useTranslation("events");
  const { and } = useFormat();
  const client = useQueryClient();
  const { hasUnsavedSeatMap, clearUnsavedSeatMap } = useUnsavedSeatMaps(eventId);
  // Names the ticket and table types that use a map. The map's id is turned into text because
  // `seatMapId` is compared as a string; an id of 7 matches "7". The Set names types with the same
  // full name once, and while the types are unknown the list is built from no names.
  const typesOn = ({ id }: SeatMap) =>
    and([...new Set(types?.filter(({ seatMapId }) => seatMapId === String(id)).map(fullTypeName))]);
  // The question before a deletion names the map and the types that would lose their seats, so the
  // user sees the effect beyond this table. `removal.dialog` has to stay rendered below for that
  // question to appear.
  const removal = useWrite({
    write: (map: SeatMap) => deleteSeatMap(eventId, String(map.id)),
    confirm: (map) => ({
      title: t("ticket.seatMap.confirmRemove"),
      message: sentenceList(map.name, typesOn(map) && t("seatsIo.withoutSeats", { types: typesOn(map) })),
      confirmLabel: t("common:delete"),
      tone: "danger",
    }),
    refreshes: { queryKey: seatMapsKey(eventId) },
    // The draft goes with its map, as no row would be left to continue it from. Ticket and table
    // types are loaded again because they refer to maps by id, and the deletion doesn't wait for
    // that.
    onSuccess(_, { id }) {
      clearUnsavedSeatMap(String(id));
      void refreshInventory(client, eventId, ["tickets", "tables"]);
    },
  });

  return (
    <table className="tw:w-full tw:border-collapse">
      <thead>
        <tr className="tw:border-t tw:border-line tw:text-left tw:text-xs tw:text-ink-soft">
          <th colSpan={2} className="tw:px-4 tw:py-2 tw:font-medium tw:md:px-5">
            {t("common:name")}
          </th>
        </tr>
      </thead>
      <tbody>
        {maps.map((map) => (
          <tr key={map.id} className="tw:border-t tw:border-line">
            <td className="tw:py-3 tw:pl-4 tw:font-medium tw:wrap-anywhere tw:md:pl-5">{map.name}</td>
            <td className="tw:flex tw:flex-wrap tw:justify-end tw:gap-1.5 tw:py-3 tw:pr-4 tw:pl-3 tw:md:pr-5">
              <Button
                variant="tertiary"
                size="xs"
                startIcon={<Icon name="edit" size={14} />}
                onClick={() => onOpen(String(map.id))}
              >
                {t(hasUnsavedSeatMap(String(map.id)) ? "ticket.seatMap.continueUnsavedChanges" : "common:edit")}
              </Button>
              <Button
                variant="outline"
                size="xs"
                isLoading={removal.pendingInput?.id === map.id}
                startIcon={<Icon name="trash" size={14} />}
                onClick={() => removal.start(map)}
              >
                {t("common:delete")}
              </Button>
            </td>
          </tr>
        ))}
      </tbody>
      {removal.dialog}
    </table>
  );
}
