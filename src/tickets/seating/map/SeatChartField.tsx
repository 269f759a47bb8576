/*
 * Opens a dialog in which the marked seats of a map are blocked or unblocked. The marks belong to
 * the caller: the section select, the finder, the chips and the map each work out a new list from
 * `selected` and hand it to `onChange`. A change goes out tier by tier for the marked seats whose
 * status fits it, unmarks them, and has the event's seats refreshed.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Select } from "@/kit/select/Select";
import { blockSeats, unblockSeats } from "../seat-map-service";
import { SEAT_STATUSES } from "../renderer/seat-map-data";
import { PickableMap } from "./PickableMap";
import { seatsPath } from "./seat-service";
import { SeatChips } from "./SeatChips";
import { SeatFinder } from "./SeatFinder";
import { placesWith, toggled, withSeats } from "./selection";
import { sectionsOf, type LiveSeatMap } from "./useSeatMap";

interface SeatChartFieldProps {
  eventId: string;
  map: LiveSeatMap;
  selected: readonly string[];
  onChange: (selected: string[]) => void;
}

/**
 * `from` is the status a seat must have for the action. It decides both which seats are sent and
 * whether the button can be pressed.
 */
const CHANGES = {
  block: { send: blockSeats, from: SEAT_STATUSES.AVAILABLE },
  unblock: { send: unblockSeats, from: SEAT_STATUSES.BLOCKED },
};

/** Leads to the dialog in which seats are blocked and unblocked. The seats that are selected start marked there. */
export function SeatChartField(props: SeatChartFieldProps) {
  const { t } = useTranslation("events");
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button variant="tertiary" onClick={() => setOpen(true)}>
        {t("seatsIo.manageSeatsBlocking")}
      </Button>
      {isOpen && <SeatBlockingModal {...props} onClose={() => setOpen(false)} />}
    </>
  );
}

/**
 * Mounted only while it is open, so the map's height is worked out once for each opening and stays
 * between 320 and 800: a window 900 high gives 500.
 */
function SeatBlockingModal({
  eventId,
  map,
  selected,
  onChange,
  onClose,
}: SeatChartFieldProps & { onClose: () => void }) {
  const { t } = useTranslation("events");
  // As high as leaves the dialog without a scroll bar.
  const [mapHeight] = useState(() => Math.min(800, Math.max(320, innerHeight - 400)));
  const marked = placesWith(map, selected);
  // With three available seats and a booked one marked, "block" gets three places and "unblock"
  // none, which disables its button.
  const placesFor = (action: keyof typeof CHANGES) =>
    marked.filter(({ id }) => map.statuses[id] === CHANGES[action].from);

  const change = useWrite({
    // A request names one tier.
    async write(action: keyof typeof CHANGES) {
      // Taken once before the first request, so the ids returned are those that were sent even if
      // the statuses change meanwhile.
      const places = placesFor(action);
      // Seats a and b of one tier and c of another make two requests, one after the other. If one
      // fails, the loop ends there: later tiers are not sent, and those already sent stay changed.
      for (const tierId of new Set(places.map((place) => place.tierId)))
        await CHANGES[action].send(
          eventId,
          places.flatMap((place) => (place.tierId === tierId ? place.id : [])),
          tierId,
        );
      return new Set(places.map(({ id }) => id));
    },
    refreshes: { path: seatsPath(eventId) },
    success: (_, action) => (action === "block" ? t("seatsIo.blockedSuccess") : t("seatsIo.unblockedSuccess")),
    // Sold seats stay marked: they are still to be moved.
    onSuccess: (changed) => onChange(selected.filter((id) => !changed.has(id))),
  });
  // A running change disables both buttons, but only the one that started it shows as loading.
  const button = (action: keyof typeof CHANGES, label: string) => (
    <Button
      data-confirms
      variant={action === "block" ? undefined : "tertiary"}
      disabled={change.isPending || !placesFor(action).length}
      isLoading={change.pendingInput === action}
      onClick={() => change.start(action)}
    >
      {label}
    </Button>
  );

  // The only way into a block or an area that is full.
  const ids = new Set(selected);
  // Gives each option the ids of its places, so that choosing a section can mark them without
  // another search.
  const sections = sectionsOf(map).map((section) => ({
    ...section,
    ids: map.places.flatMap(({ id, groupId }) => (groupId === section.value ? id : [])),
  }));
  // Worked out from the marks instead of kept as state: unmarking a single seat on the map takes
  // its section out of the select.
  const whole = sections.filter((section) => section.ids.every((id) => ids.has(id)));
  // The select hands over its whole new choice, so the sections that were complete are taken out
  // first and the chosen ones put in. With section A complete and only b1 of B marked, adding B
  // gives all of A and B, and the set keeps b1 from appearing twice. Single seats of a section
  // that isn't complete stay marked when another section is removed.
  function markSections(chosen: typeof sections): void {
    const dropped = new Set(whole.flatMap((section) => section.ids));
    onChange([...new Set([...selected.filter((id) => !dropped.has(id)), ...chosen.flatMap((section) => section.ids)])]);
  }

  // Choosing a seat in the finder adds it and never unmarks it; the chips and the map are there
  // for that.
  return (
    <BaseModal
      isOpen
      size="xl"
      title={t("seatsIo.seatBlocking")}
      containerClassName="modal-dialog modal-trans"
      onClose={onClose}
      actions={
        <>
          {button("block", t("seatsIo.block"))}
          {button("unblock", t("seatsIo.unblock"))}
          <Button variant="tertiary" onClick={onClose}>
            {t("common:close")}
          </Button>
        </>
      }
    >
      <div className="tw:grid tw:items-end tw:gap-3 tw:md:grid-cols-2">
        <Select isMulti label={t("seatMap.markSections")} options={sections} value={whole} onChange={markSections} />
        <SeatFinder
          takesSeveral
          map={map}
          label={t("seatMap.findAnySeat")}
          onChoose={(place) => place && onChange(withSeats(selected, [place.id]))}
        />
      </div>
      {marked.length > 0 && (
        <div className="tw:mt-3">
          <SeatChips places={marked} onRemove={(id) => onChange(toggled(selected, id))} />
          {marked.some(({ id }) => map.statuses[id] === SEAT_STATUSES.BOOKED) && (
            <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{t("seatMap.soldStay")}</p>
          )}
        </div>
      )}
      <div className="tw:mt-3 tw:rounded-card tw:p-2" style={{ background: "#292d32" }}>
        <div className="tw:mx-auto tw:max-w-200">
          <PickableMap
            {...{ map, selected, onChange }}
            maxHeight={mapHeight}
            isBusy={change.isPending}
            disableHoverPopup={map.seatData.meta?.name === "revozi"}
          />
        </div>
      </div>
    </BaseModal>
  );
}
