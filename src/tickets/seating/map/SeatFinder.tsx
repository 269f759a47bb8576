/*
 * Offers the places of a map in a searchable select. The search is done here and the select gets
 * only the matches, each option carrying its place, so `onChoose` receives the place itself
 * without looking it up by id.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import { searchFor } from "@/kit/values/typed-search";
import { comma, noted } from "@/kit/values/sentences";
import { MESSAGES, SEAT_STATUSES, type Place } from "../renderer/seat-map-data";
import type { LiveSeatMap } from "./useSeatMap";

/**
 * Cut after the search, so a place beyond the first 50 matches is reached by typing more of its
 * name.
 */
const MOST_OPTIONS = 50;

interface SeatFinderProps {
  map: LiveSeatMap;
  /** Those to choose from, if not all. */
  places?: readonly Place[];
  label: string;
  chosen?: Place;
  /**
   * Gets undefined when the choice is cleared.
   */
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
  const kindOf = ({ isWheelchair }: Place) => (isWheelchair ? t("common:wheelchairPlace") : "");
  // A free ordinary place shows its name alone; a booked wheelchair place gets both notes, joined
  // by a comma.
  function optionOf(place: Place) {
    const { id, name } = place;
    const status = map.statuses[id];
    // A place without a status counts as free, which also keeps an undefined status from being
    // looked up in `MESSAGES`.
    const isFree = !status || status === SEAT_STATUSES.AVAILABLE;
    const notes = [kindOf(place), !isFree && t(MESSAGES[status])].filter(Boolean);
    return { value: id, label: notes.length ? noted(name, notes.join(comma())) : name, place };
  }
  // The select's own filter is off because the matching is already done, on the wheelchair note as
  // well as the name. The chosen place is passed apart from the options, so it stays shown when
  // the search leaves it out.
  return (
    <Select
      isSearchable
      className={className}
      ariaLabel={label}
      placeholder={label}
      filterOptions={false}
      closeMenuOnSelect={!takesSeveral}
      options={places
        .filter((place) => isFound(place.name, kindOf(place)))
        .slice(0, MOST_OPTIONS)
        .map(optionOf)}
      value={chosen ? optionOf(chosen) : null}
      onSearchChange={setSearch}
      onChange={(option) => onChoose(option?.place)}
    />
  );
}
