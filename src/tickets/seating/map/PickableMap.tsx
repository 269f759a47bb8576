import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { asyncComponent } from "@/kernel/async-component";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { useElementWidth } from "@/kit/browser/useElementWidth";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { COLORS } from "../renderer/seat-map-data";
import { isTouchMode } from "../renderer/touch-mode";
import { freePlacesIn, toggled, withSeats } from "./selection";
import { loadRenderer, type LiveSeatMap } from "./useSeatMap";

const SeatMapRenderer = asyncComponent(loadRenderer);

/** A swipe on the map moves the map, so part of the window is left to move the page. */
const MOST_UNDER_FINGER = 0.65;

interface PickableMapProps {
  map: LiveSeatMap;
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  /** Takes one seat at a time, and no areas. */
  isSingle?: boolean;
  isBusy?: boolean;
  /** The map is square until it is this high. */
  maxHeight?: number;
  disableHoverPopup?: boolean;
}

/** The map as wide as its place, with seats to pick. A click on a block or a standing area takes its next free place. */
export function PickableMap(props: PickableMapProps) {
  const { map, selected, onChange, isSingle, isBusy, maxHeight = 600, disableHoverPopup } = props;
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  const [measure, measured] = useElementWidth();
  // Each new size draws the map anew.
  const width = Math.floor(useDebouncedValue(measured, 150) || measured);
  // Not whenever the window's height changes: a phone's browser hides its bars while it scrolls.
  const most = useMemo(() => (isTouchMode() && width ? innerHeight * MOST_UNDER_FINGER : Infinity), [width]);
  const height = Math.floor(Math.min(width, maxHeight, most));
  const [drag, setDrag] = useState(isSingle || isTouchMode() ? "move" : "select");
  const seatsToRecolor = useMemo(() => selected.map((seatId) => ({ seatId, color: COLORS.SELECTED })), [selected]);

  function pick(id: string | undefined): void {
    if (id) onChange(isSingle && !selected.includes(id) ? [id] : toggled(selected, id));
  }

  return (
    <div ref={measure} className="tw:min-w-0 tw:overflow-hidden tw:bg-surface">
      {!isSingle && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:p-2">
          <SegmentedSwitch
            size="small"
            ariaLabel={t("dragDoes")}
            options={[
              { value: "select", label: t("dragSelects") },
              { value: "move", label: t("dragMoves") },
            ]}
            value={drag}
            onChange={setDrag}
          />
          <p className="tw:text-sm tw:text-ink-soft">{t("selected", { count: selected.length })}</p>
        </div>
      )}
      <div style={{ minHeight: height + 36 }}>
        {width > 0 && (
          <SeatMapRenderer
            {...{ width, height, seatsToRecolor, disableHoverPopup }}
            seatData={map.seatData}
            statuses={map.statuses}
            isTableMap={map.isTableMap}
            tierPrices={map.tierPrices}
            ticketTypeTireRelationsArray={map.relations}
            isSelectionOn={drag === "select"}
            disabled={isBusy}
            loading={isBusy}
            events={{
              onSeatClick: ({ isSeat, facts }) => pick(isSeat ? facts.id : freePlacesIn(map, facts.sgId, selected)[0]),
              onSelectUp: (seats) =>
                onChange(
                  withSeats(
                    selected,
                    seats.map(({ facts }) => facts.id),
                  ),
                ),
            }}
          />
        )}
      </div>
    </div>
  );
}
