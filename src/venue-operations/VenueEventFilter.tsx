/*
 * Copies the search parameters, sets or removes event and puts them back, so the other parameters
 * but page stay.
 */
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useVenueWork } from "./venue-work";
import { VenueEventPicker } from "./VenueEventPicker";

/** Narrows the page's lists to one event, which the address names. */
export function VenueEventFilter() {
  const { t } = useTranslation("venueOps");
  const { eventId = "" } = useVenueWork();
  const [address, setAddress] = useSearchParams();

  function change(id: string): void {
    const next = new URLSearchParams(address);
    // A page number from the longer list may not exist in the narrowed one.
    next.delete("page");
    if (id) next.set("event", id);
    else next.delete("event");
    // Replaces the history entry, so that Back doesn't step through earlier choices.
    setAddress(next, { replace: true, preventScrollReset: true });
  }
  return <VenueEventPicker value={eventId} onChange={change} noneLabel={t("shared.anyEvent")} />;
}
