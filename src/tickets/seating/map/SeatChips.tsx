/*
 * Shows places as chips that can be removed, and counts those beyond the limit in words: 15 places
 * give 12 chips and a count of 3.
 */
import { useTranslation } from "react-i18next";
import { Chip } from "@/kit/badges/Chip";
import type { Place } from "../renderer/seat-map-data";

const SHOWN = 12;

/**
 * Keeps the order it is given, so removing a chip brings the next hidden place into view.
 */
export function SeatChips({ places, onRemove }: { places: Place[]; onRemove: (id: string) => void }) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
      {places.slice(0, SHOWN).map(({ id, name }) => (
        <Chip key={id} size="sm" text={name} onRemove={() => onRemove(id)} />
      ))}
      {places.length > SHOWN && (
        <span className="tw:text-sm tw:text-ink-soft">{t("more", { count: places.length - SHOWN })}</span>
      )}
    </div>
  );
}
