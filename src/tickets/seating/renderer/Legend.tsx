/*
 * Explains the map's colours in a row of swatches, with a second row for accessible seating where
 * the map has any. The kind of map decides which statuses can appear and in what order; the counts
 * then drop those without seats. A colour set in the seat data comes before the general colour of
 * its status.
 */
import { Accessibility, X } from "lucide-react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import {
  COLORS,
  colorOfStatus,
  isSvgMap,
  MESSAGES,
  ownColorsOf,
  type SeatMapData,
  type SeatStatus,
  type StatusCounts,
} from "./seat-map-data";

interface LegendProps {
  seatData: SeatMapData;
  counts: StatusCounts;
  isTableMap?: boolean;
  hasWheelchairs: boolean;
}

const swatch = (background: string) => (
  <span className="colorLabelColor tw:size-3 tw:rounded-full tw:ring-1 tw:ring-black/15" style={{ background }} />
);

/** Names the statuses that are on the map; "Available" and "Sold" always. */
export function Legend({ seatData, counts, isTableMap, hasWheelchairs }: LegendProps) {
  const { t } = useTranslation("events");
  const isPPP = !!seatData.meta?.isPPP;
  const bgColor = seatData.svgData?.bgColor;
  // The order here is the order on screen. On a PPP map "hold" and "predefined" are left out even
  // if seats have them.
  const statuses: SeatStatus[] = isPPP
    ? ["blocked", "available", "reserved", "booked"]
    : ["hold", "blocked", "available", "predefined", "reserved", "booked"];
  const line = "colorLabelLine tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:py-2";
  const entry = "colorLabel tw:inline-flex tw:items-center tw:gap-1.5";

  // The text is white only for an SVG map with a background colour of its own; otherwise it is
  // black. On a PPP map "blocked" is a cross instead of a swatch, and "available" gets a second,
  // white swatch beside its own. Empty counts leave just "available" and "booked".
  return (
    <div className="colorLabelsContainer tw:text-sm" style={{ color: isSvgMap(seatData) && bgColor ? "#fff" : "#000" }}>
      <div
        className={cn(line, "tw:justify-center tw:px-2", isPPP && "colorLabelLine-ppp")}
        style={{ background: bgColor ?? "transparent" }}
      >
        {statuses
          .filter((status) => status === "available" || status === "booked" || counts[status])
          .map((status) => (
            <span
              key={status}
              className={cn(entry, isPPP && "colorLabel-ppp")}
              style={{ background: bgColor ?? "#fff" }}
            >
              {isPPP && status === "blocked" ? (
                <X aria-hidden size={14} color={COLORS.BLOCKED} />
              ) : (
                swatch(ownColorsOf(seatData)[status] ?? colorOfStatus(status))
              )}
              {isPPP && status === "available" && swatch("#fff")}
              <span className="colorLabelText">
                {status === "reserved" && isTableMap && !isPPP ? t("seatMap.lockedForPurchase") : t(MESSAGES[status])}
              </span>
            </span>
          ))}
      </div>
      {hasWheelchairs && !isPPP && (
        <div className={line} style={{ background: "#dae5f1" }}>
          <span className={cn(entry, "tw:ml-2")} style={{ background: bgColor ?? "transparent" }}>
            <Accessibility aria-hidden size={16} />
            <span className="colorLabelText">{t("seatMap.accessibleSeating")}</span>
          </span>
        </div>
      )}
    </div>
  );
}
