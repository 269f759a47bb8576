/*
 * Adds an event filter to a list's filter bar. The choice isn't held in state: it is written to
 * the address as "event", and useVenueWork reads it back from there.
 */
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { FilterBar, type FilterBarProps } from "@/kit/table/FilterBar";
import { useVenueWork } from "./venue-work";
import { VenueEventPicker } from "./VenueEventPicker";

/** The filters of a list, with the event to which the whole page is narrowed; the address names it. */
export function VenueFilterBar({ children, activeCount = 0, ...bar }: FilterBarProps) {
  const { t } = useTranslation("venueOps");
  const { eventId = "" } = useVenueWork();
  const [address, setAddress] = useSearchParams();
  const go = (next: URLSearchParams) => setAddress(next, { replace: true, preventScrollReset: true });

  function choose(id: string): void {
    const next = new URLSearchParams(address);
    // The old page number counts within the old selection, and may lie past the end of the new
    // one.
    next.delete("page");
    if (id) next.set("event", id);
    else next.delete("event");
    go(next);
  }

  function clear(): void {
    // Only the search survives; the event, the page and other parameters of the address go.
    const search = address.get("search");
    go(new URLSearchParams(search ? { search } : {}));
  }

  return (
    <FilterBar {...bar} activeCount={activeCount + (eventId ? 1 : 0)} onClear={clear}>
      {children}
      <VenueEventPicker value={eventId} onChange={choose} noneLabel={t("shared.anyEvent")} />
    </FilterBar>
  );
}
