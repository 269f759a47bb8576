import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import { searchFor } from "@/kit/values/typed-search";
import { noted } from "@/kit/values/sentences";
import { MESSAGES, SEAT_STATUSES, type Place } from "../renderer/seat-map-data";
import type { LiveSeatMap } from "./useSeatMap";

const MOST_OPTIONS = 50;

interface SeatFinderProps {
  map: LiveSeatMap;
  /** Those to choose from, if not all. */
  places?: readonly Place[];
  label: string;
  chosen?: Place;
  onChoose: (place: Place | undefined) => void;
  /** Stays open for more. */
  takesSeveral?: boolean;
  className?: string;
}

/** Finds a seat by its name, also for whoever can't press it on the map. */
export function SeatFinder({
  map,
  places = map.places,
  label,
  chosen,
  onChoose,
  takesSeveral,
  className,
}: SeatFinderProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState("");
  const isFound = searchFor(search);
  function optionOf(place: Place) {
    const { id, name } = place;
    const status = map.statuses[id];
    const isFree = !status || status === SEAT_STATUSES.AVAILABLE;
    return { value: id, label: isFree ? name : noted(name, t(MESSAGES[status])), place };
  }
  return (
    <Select
      isSearchable
      className={className}
      ariaLabel={label}
      placeholder={label}
      filterOptions={false}
      closeMenuOnSelect={!takesSeveral}
      options={places
        .filter(({ name }) => isFound(name))
        .slice(0, MOST_OPTIONS)
        .map(optionOf)}
      value={chosen ? optionOf(chosen) : null}
      onSearchChange={setSearch}
      onChange={(option) => onChoose(option?.place)}
    />
  );
}
