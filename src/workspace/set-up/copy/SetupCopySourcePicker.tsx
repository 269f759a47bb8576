/*
 * Lists the events that a set-up can be copied from, under a search field. What is typed shows at
 * once, but the query gets it only after a pause; the rows it finds become tiles, and a click
 * hands the event's id to the parent. The choice lives there and comes back as selected, while the
 * search text is kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { copySourcesQuery } from "./setup-copy";

interface SetupCopySourcePickerProps {
  eventId: string;
  /**
   * Compared with each row's id. If the search doesn't find this event, no tile is marked, but the
   * choice itself stays.
   */
  selected?: string;
  onSelect: (eventId: string) => void;
}

/** Chooses the event whose set-up is copied. */
export function SetupCopySourcePicker({ eventId, selected, onSelect }: SetupCopySourcePickerProps) {
  const { t } = useTranslation("eventSetupCopy", { keyPrefix: "choose" });
  const format = useFormat();
  const [search, setSearch] = useState("");
  // Trimmed before the 300 ms delay, so a space typed at the end changes nothing in the query. The
  // former rows stay in place while the next search loads, as the query keeps its previous data.
  const sources = useQuery(copySourcesQuery(eventId, useDebouncedValue(search.trim(), 300)));
  // Spaces alone count as no search, so an empty list then says that there are no events, not that
  // none match.
  const none = search.trim() ? "noMatch" : "noEvents";
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <h3 className="tw:text-base tw:font-medium">{t("heading")}</h3>
      <SearchInput value={search} onChange={setSearch} placeholder={t("searchPlaceholder")} />
      <LoadState
        of={sources}
        failedTitle={t("listFailed")}
        empty={<EmptyState iconName="events" title={t(`${none}Title`)} description={t(`${none}Body`)} />}
      >
        {(rows) => (
          <ul aria-label={t("listLabel")} className="tw:flex tw:flex-col tw:gap-2">
            {rows.map((source) => (
              <li key={source.eventId}>
                <SelectableTile
                  selected={source.eventId === selected}
                  onClick={() => onSelect(source.eventId)}
                  className="tw:flex-col tw:items-start tw:gap-0.5 tw:px-4 tw:py-3"
                >
                  <span className="tw:font-medium">{source.name}</span>
                  <span className="tw:text-sm tw:text-ink-soft">
                    {[source.startsOn ? format.day(source.startsOn) : t("noDate"), source.venueName]
                      .filter(Boolean)
                      .join(" · ")}
                  </span>
                  {source.suggested && <span className="tw:text-sm tw:text-accent-strong">{t("suggested")}</span>}
                </SelectableTile>
              </li>
            ))}
          </ul>
        )}
      </LoadState>
    </div>
  );
}
