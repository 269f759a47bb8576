/*
 * Offers one button per suggested series and creates that series on a click. The query supplies
 * the suggestions, the clicked one goes whole to `useWrite`, and its name in the pending input
 * marks which button is loading.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { EventSeriesService, seriesPath, seriesSuggestionsQuery, type SeriesSuggestion } from "./event-series-service";

/** Series that the names of a brand's events suggest; one click creates one. */
export function SeriesSuggestionChips({ brandId, onCreated }: { brandId: string; onCreated?: (id: string) => void }) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "suggestions" });
  // Until data arrives, or when the first load fails, the empty list hides the whole row.
  const suggestions = useQuery(seriesSuggestionsQuery(brandId)).data ?? [];
  const create = useWrite({
    write({ name, suggestedRule, events }: SeriesSuggestion, attempt) {
      const eventIds = events.map(({ eventId }) => eventId);
      return EventSeriesService.create(brandId, { name, matchRule: suggestedRule, eventIds }, attempt);
    },
    refreshes: { path: seriesPath(brandId) },
    success: ({ name }) => t("created", { name }),
    onSuccess: ({ id }) => onCreated?.(id),
  });
  if (suggestions.length === 0) return null;

  // One pending create disables all the buttons, so a second can't start from here meanwhile.
  // Names serve both as keys and to find the loading button, so they have to differ within the
  // list.
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      <span className="tw:text-ink-soft">{t("hint")}</span>
      {suggestions.map((suggestion) => (
        <Button
          key={suggestion.name}
          variant="tertiary"
          size="sm"
          data-confirms
          startIcon={<Icon name="plus" size={16} />}
          disabled={create.isPending}
          isLoading={create.pendingInput?.name === suggestion.name}
          onClick={() => create.start(suggestion)}
        >
          {t("chip", { name: suggestion.name, count: suggestion.eventCount })}
        </Button>
      ))}
    </div>
  );
}
