/*
 * Lets the user type, search and pick a place, and hands the picked place's details to `onPick`.
 * Searching, clearing and picking all run through `ask`, which puts their outcome into one state
 * that feeds the result list, the hint and the error.
 */
import { useId, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Place, PlacePrediction } from "./place";
import { PlacesService } from "./places-service";
import { AddressAutocompleteInput } from "@/kit/inputs/AddressAutocompleteInput";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";

interface PlaceSearchProps {
  label?: string;
  placeholder?: string;
  onPick: (place: Place) => string | undefined;
}

/** Finds a place by its name or address. `onPick` answers with a message where it can't take the place. */
export function PlaceSearch({ label, placeholder, onPick }: PlaceSearchProps) {
  const { t } = useTranslation("events");
  const id = useId();
  const [places] = useState(() => new PlacesService());
  const [text, setText] = useState("");
  // No `hits` means that there is no search result to show; an empty array means that a search
  // found nothing, which brings up the hint.
  const [found, setFound] = useState<{ hits?: PlacePrediction[]; problem?: string }>({});
  const latest = useRef(0);

  // Numbers each request, so that a slow answer can't replace a newer one: if request 1 ends after
  // request 2 has begun, its outcome is dropped. A rejection becomes the shown problem.
  async function ask(work: () => Promise<typeof found>) {
    const turn = ++latest.current;
    const outcome = await work().catch((failure: Error) => ({ problem: failure.message }));
    if (turn === latest.current) setFound(outcome);
  }

  async function take({ placeId }: PlacePrediction) {
    const problem = onPick(await places.getPlaceDetails(placeId));
    // A refused place leaves the typed text for correction.
    if (!problem) setText("");
    return { problem };
  }

  return (
    <FormControl
      label={label ?? t("venue.search")}
      htmlFor={id}
      error={found.problem}
      onKeyDown={(event) => event.key === "Enter" && event.preventDefault()}
      hint={found.hits?.length === 0 ? t("venue.nothingFound") : undefined}
    >
      <AddressAutocompleteInput
        id={id}
        size="default"
        value={text}
        placeholder={placeholder ?? t("venue.searchPlaceholder")}
        startIcon={<Icon name="input-search" size={16} />}
        results={found.hits?.map((hit) => ({ ...hit, name: hit.mainText, address: hit.secondaryText }))}
        onChange={setText}
        onSearch={(typed) => void ask(async () => ({ hits: await places.searchPlaces(typed) }))}
        onClear={() => void ask(async () => ({}))}
        onPick={(hit) => void ask(() => take(hit))}
      />
    </FormControl>
  );
}
