/*
 * Returns a function that turns the places of one shopping line into a single text.
 */
import { labelled } from "@/kit/values/labelled";
import type { StageRecord } from "../stages";
import { useHireListsFormat } from "../useHireListsFormat";
import type { ShoppingDay } from "./hire";

/** Writes where an item goes: "Green room: 4 · Main Hall: 2". */
export function useShoppingPlaces(stages: readonly StageRecord[]) {
  const { t } = useHireListsFormat();
  return ({ places }: ShoppingDay["lines"][number]): string =>
    places
      .map(({ dressingRoom, stageId, quantity }) => {
        // A dressing room wins over a stage. Without a room, a missing stage id or one not among
        // the stages gives the site-wide label.
        const stage = stages.find(({ id }) => id === stageId)?.name;
        return labelled(dressingRoom ?? stage ?? t("fields.siteWide"), quantity);
      })
      .join(" · ");
}
