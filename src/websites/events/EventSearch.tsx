/*
 * Searches the brand's events by name and offers the hits for adding. What is typed is trimmed and
 * debounced before it becomes part of the query key, so requests follow pauses in typing rather
 * than each letter. `results` then picks one view from the state of the query: a hint, an error, a
 * loading panel, a note that nothing was found, or `EventChoices`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { EventService } from "@/kernel/events/event-service";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { labelled } from "@/kit/values/labelled";
import { EventChoices } from "./EventChoices";

/**
 * The request always starts at offset 0, so hits beyond this number are reached only by a narrower
 * search.
 */
const MOST_FOUND = 30;

interface EventSearchProps {
  brandId: string;
  siteId: string;
  isListed: (eventId: string) => boolean;
}

/** Finds events of the brand by their names, to put them on its website. */
export function EventSearch({ brandId, siteId, isListed }: EventSearchProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events" });
  const { t: common } = useTranslation();
  const [typed, setTyped] = useState("");
  const text = useDebouncedValue(typed.trim(), 300);
  // With the text in the key, each search has its own cached result. An empty text is never sent.
  const found = useQuery({
    queryKey: ["events", "of-brand", brandId, text],
    queryFn: () => EventService.listEvents({ brands: brandId, search_query: text, offset: 0, limit: MOST_FOUND }),
    enabled: !!text,
  });

  // The order of the checks matters. Without text the query is disabled and has no data, so the
  // hint has to come before the loading panel, which would otherwise stay. An error is tested
  // before missing data for the same reason. Status 429 means too many requests and gets its own
  // message.
  function results() {
    if (!text) return <p className="tw:text-sm tw:text-ink-soft">{t("searchHint")}</p>;
    if (found.isError)
      return (
        <Callout iconName="warning" role="alert">
          {t(failureStatus(found.error) === 429 ? "searchBusy" : "searchError")}
        </Callout>
      );
    if (!found.data) return <LoadingPanel rows={2} />;
    // Missing fields become empty strings, which `EventLine` leaves out. A cancelled event can
    // still be chosen, but its name says so.
    const events = found.data.events.map((event) => ({
      id: event.id,
      name: labelled(isEventCancelled(event) && common("cancelled"), event.displayName || t("unnamed")),
      startsAt: event.startDate ?? "",
      place: event.venue?.displayName ?? "",
      imageUrl: event.imageURL ?? "",
    }));
    if (!events.length) return <p className="tw:text-sm tw:text-ink-soft">{common("noSearchResults")}</p>;
    return <EventChoices brandId={brandId} siteId={siteId} events={events} isListed={isListed} />;
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SearchInput value={typed} onChange={setTyped} placeholder={t("searchPlaceholder")} />
      {results()}
    </div>
  );
}
