/*
 * Offers a searchable list of signed-off events with their ready amounts, and writes the ticked
 * ones to the surrounding form. The typed text is trimmed and delayed before it becomes part of
 * the query, and further pages are added to the same list on request. Only ids are stored in the
 * form, so a choice stays in place when a new search no longer shows its event.
 */
import { keepPreviousData, useInfiniteQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { pagesInOrder } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { useForm } from "@/kit/form/useForm";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import type { CommissionTenant } from "../commission-paths";
import { ReadyAmountsList } from "./statement-blocks";
import { eventNameOf } from "./statement-records";
import { signOffsQuery } from "./sign-offs";
import { MOST_EVENTS } from "./statement-requests";

/** Chooses the form's `eventIds` among the events that are signed off. */
export function StatementEventPicker({ brand }: { brand: CommissionTenant }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "createStatements" });
  // The values belong to the form around the picker, which must supply `eventIds` as an array from
  // the start, as its length is read at once.
  const { values, set, isSubmitting } = useForm<{ eventIds: string[] }>();
  const format = useFormat();
  const chosen = values.eventIds;
  const [typed, setTyped] = useState("");
  // Typing waits 300 ms so that not every key press sends a request. An emptied box has a delay of
  // zero, so the full list returns without that wait.
  const search = useDebouncedValue(typed.trim(), typed.trim() ? 300 : 0);
  const source = signOffsQuery(brand);
  // The key starts with the one of the sign-offs, so invalidating that also reaches these lists.
  // "options" keeps the infinite data apart from other entries, and the search text gives each
  // term its own. The previous rows stay visible while a new term loads.
  const options = useInfiniteQuery({
    queryKey: [...source.key, "options", search],
    ...pagesInOrder(source, { pageSize: 25, search, filters: { state: "signed_off" } }),
    placeholderData: keepPreviousData,
    // Joins the pages in their order, so the list below sees plain rows and an empty result is an
    // empty array.
    select: ({ pages }) => pages.flatMap(({ rows }) => rows),
  });
  // Builds a new array instead of changing the form's own. Ticking appends, so with A and B
  // chosen, C gives A, B, C, and unticking A then gives B, C.
  const toggle = (eventId: string) =>
    set("eventIds", chosen.includes(eventId) ? chosen.filter((id) => id !== eventId) : [...chosen, eventId]);

  // Enter in the search box is held back because it would otherwise submit the surrounding form.
  // Going over `MOST_EVENTS` shows a message here but does not stop further ticking.
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SearchInput
        value={typed}
        onChange={setTyped}
        placeholder={t("eventsSearch")}
        onKeyDown={(event) => event.key === "Enter" && event.preventDefault()}
      />
      <p aria-live="polite" className="tw:text-sm tw:text-ink-soft">
        {t("eventsChosen", { count: chosen.length })}
        {chosen.length > MOST_EVENTS && <span className="tw:ml-2 tw:text-danger">{t("eventsLimit")}</span>}
      </p>
      <LoadState
        of={options}
        failedTitle={t("eventsLoadFailed")}
        empty={<p className="tw:text-ink-soft">{t(search ? "eventsNoMatches" : "eventsEmpty")}</p>}
      >
        {(events) => (
          <ul className="tw:max-h-64 tw:divide-y tw:divide-line tw:overflow-y-auto tw:rounded-card tw:border tw:border-line">
            {events.map((event) => (
              <li key={event.eventId} className="tw:flex tw:justify-between tw:gap-3 tw:px-3 tw:py-2.5 tw:text-right">
                <TwCheckbox
                  label={
                    <>
                      {eventNameOf(event)}{" "}
                      <span className="tw:text-sm tw:text-ink-soft">{format.day(event.endsAt, { fallback: "" })}</span>
                    </>
                  }
                  labelClassName="tw:text-left"
                  checked={chosen.includes(event.eventId)}
                  disabled={isSubmitting}
                  onChange={() => toggle(event.eventId)}
                />
                <ReadyAmountsList amounts={event.ready} emptyText="—" />
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      <ShowMoreButton
        label={t("eventsShowMore")}
        of={{
          hasMore: options.hasNextPage,
          isLoadingMore: options.isFetchingNextPage,
          showMore: () => void options.fetchNextPage(),
        }}
      />
    </div>
  );
}
