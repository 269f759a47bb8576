/*
 * Shows the goods side of one hire line: a summary of the totals, buttons to start a count, and
 * the single counts, each with a way to undo it. The totals come from the line and the entries
 * from counts, so the two are separate inputs that the caller must keep in step. Counting itself
 * is left to the caller through onCount, while undoing goes straight to the given mutation.
 */
import { Button } from "@/kit/actions/Button";
import { Part } from "@/kit/layout/Part";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { useHireListsFormat } from "../useHireListsFormat";
import type { GoodsCounting } from "./GoodsCountModal";
import type { GoodsCount, HireLine } from "./hire";
import type { useHireGoodsActions } from "./useHireGoodsActions";

interface HireGoodsProps {
  line: HireLine;
  /**
   * Shown in the order given; an empty list leaves out the whole list element.
   */
  counts: readonly GoodsCount[];
  /**
   * Without it the totals and entries remain readable, but the buttons for counting and undoing
   * are gone.
   */
  mayEdit: boolean;
  actions: Pick<ReturnType<typeof useHireGoodsActions>, "undoCount">;
  /**
   * Only names the direction; the line is known to the caller.
   */
  onCount: (direction: GoodsCounting["direction"]) => void;
}

/** What has arrived of an item and gone back, count by count. */
export function HireGoods({ line, counts, mayEdit, actions, onCount }: HireGoodsProps) {
  const { t } = useEquipmentLabels();
  const { when } = useHireListsFormat();
  const { expected, arrived, returned, damaged, stillOut } = line;
  // null means not counted yet and has its own sentence, unlike 0, which is shown as progress.
  // Returned and damaged give false at 0 and are filtered out before joining.
  const notes = [
    arrived === null ? t("goods.notCounted", { expected }) : t("goods.progress", { expected, arrived }),
    returned > 0 && t("goods.counted.returned", { count: returned }),
    damaged > 0 && t("goods.damaged", { count: damaged }),
  ];
  // Counting out is offered only while stillOut is above 0, with null taken as 0. A pending undo
  // disables the undo buttons of all entries, since they share one mutation.
  return (
    <Part title={t("goods.title")}>
      <p>{notes.filter(Boolean).join(" · ")}</p>
      {mayEdit && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" variant="tertiary" onClick={() => onCount("arrived")}>
            {t("goods.countIn")}
          </Button>
          {(stillOut ?? 0) > 0 && (
            <Button size="sm" variant="tertiary" onClick={() => onCount("returned")}>
              {t("goods.countOut")}
            </Button>
          )}
        </div>
      )}
      {counts.length > 0 && (
        <ul className="tw:flex tw:flex-col tw:gap-2">
          {counts.map((count) => (
            <li key={count.id} className="tw:flex tw:items-start tw:gap-3">
              <span className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                {t(`goods.counted.${count.direction}`, { count: count.quantity })}
                <span className="tw:block tw:text-sm tw:text-ink-soft">
                  {[
                    count.damaged > 0 && t("goods.damaged", { count: count.damaged }),
                    count.note,
                    count.by,
                    when(count.at),
                  ]
                    .filter(Boolean)
                    .join(" · ")}
                </span>
              </span>
              {mayEdit && (
                <Button
                  data-confirms
                  size="sm"
                  variant="ghost"
                  disabled={actions.undoCount.isPending}
                  onClick={() => actions.undoCount.start(count.id)}
                >
                  {t("goods.undo")}
                </Button>
              )}
            </li>
          ))}
        </ul>
      )}
    </Part>
  );
}
