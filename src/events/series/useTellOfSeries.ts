/*
 * Returns a function to call with an event's name before and after a rename. It looks for a series
 * whose rule took in the old name but not the new one, checks that the event isn't in it, and
 * shows a message whose button adds it.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { showToast } from "@/kit/popups/toast";
import { EventSeriesService, seriesPath, type SeriesMatchRule } from "../event-series-service";

/**
 * One matching term is enough, whatever the case of the letters; an empty or null term matches
 * nothing.
 */
function takesIn({ nameContains: part, nameStartsWith: start }: SeriesMatchRule, eventName: string): boolean {
  const name = eventName.toLowerCase();
  return (!!part && name.includes(part.toLowerCase())) || (!!start && name.startsWith(start.toLowerCase()));
}

/** Tells whoever has renamed an event that a series which goes by names leaves it out now, and offers to add it. */
export function useTellOfSeries(brandId: string, eventId: string) {
  const { t } = useTranslation("events", { keyPrefix: "details.series" });
  const mayAdd = useMayInBrand(brandId, "brand.manage");
  const add = useWrite({
    write: (seriesId: string) => EventSeriesService.setEventSeries(brandId, eventId, seriesId),
    refreshes: { path: seriesPath(brandId) },
    success: t("added"),
  });
  return async (before: string, now: string) => {
    if (!mayAdd || before === now) return;
    const all = await EventSeriesService.list(brandId);
    // The first such series is the one told of; further ones are not mentioned.
    const series = all.find(({ matchRule }) => takesIn(matchRule, before) && !takesIn(matchRule, now));
    // It may have been added by hand, too.
    if (!series || (await EventSeriesService.listEvents(brandId, series.id)).some(({ id }) => id === eventId)) return;
    showToast(t("leftOut", { series: series.name }), "warning", {
      autoClose: false,
      action: { label: t("add"), onClick: () => add.start(series.id) },
    });
  };
}
