/*
 * Prints the kitchen's sheet for one day. The dialog reads the summary itself, hands it with the
 * translated labels to the document builder, and gives the print dialog a page only once fresh
 * counts are there. Until then the loading or failure state is all that shows.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { LoadState } from "@/kit/status/LoadState";
import { buildKitchenDocument } from "./kitchen-document";
import { kitchenSummaryQuery, type KitchenSummary } from "./kitchen-summary";

interface KitchenSheetDialogProps {
  eventId: string;
  day: string | undefined;
  onClose: () => void;
}

/** Reads the counts anew: people write what they can't eat while the page is open. */
export function KitchenSheetDialog({ eventId, day, onClose }: KitchenSheetDialogProps) {
  const { t } = useTranslation("eventDesk");
  const { dayLabel, needLabel, otherNeedsIn } = useCrewMealsLabels();
  const summary = useQuery(kitchenSummaryQuery(eventId, day));
  // Counts from the cache are held back until a fetch has ended since the dialog opened. A failed
  // refetch can leave older data in the query, so an error withholds the page too.
  const data = summary.isFetchedAfterMount && !summary.isError ? summary.data : undefined;
  // Runs only when there is data.
  const pageOf = (counts: KitchenSummary) =>
    buildKitchenDocument(counts, {
      title: t("kitchen.title"),
      day: t("kitchen.day"),
      expected: t("kitchen.expected"),
      waiting: t("kitchen.waiting"),
      served: t("kitchen.served"),
      beyond: t("kitchen.beyond"),
      needs: t("kitchen.needs"),
      noNeeds: t("kitchen.noNeeds"),
      group: t("kitchen.group"),
      allowance: t("kitchen.allowance"),
      noGroup: t("summary.groups.noGroup"),
      party: t("summary.party.title"),
      groupsOn: (name) => t("kitchen.groups", { day: name }),
      partyMeals: (count) => t("kitchen.partyMeals", { count }),
      dayLabel,
      needLabel,
      otherNeedsIn,
    });
  return (
    <PrintDialog title={t("kitchen.title")} page={data && pageOf(data)} onClose={onClose}>
      <LoadState of={{ ...summary, data }}>{() => null}</LoadState>
    </PrintDialog>
  );
}
