/*
 * Shows what arrived of an order's goods: first a summary, then a line for each item. A problem
 * found by `goodsProblemOf` is shown as a warning in place of the plain summary.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { goodsProblemOf, type GoodsCheck } from "./orders";

/** What arrived of the ordered goods. */
export function GoodsCheckPanel({ check }: { check: GoodsCheck | null }) {
  const { t } = useTranslation("eventEquipment");
  const titleId = useId();
  // Stands after the hooks, because React needs the same hooks to run in each render, also when
  // there is nothing to show.
  if (!check?.lines.length) return null;
  const { counted, lines } = check;
  const problem = goodsProblemOf(check);
  return (
    <section aria-labelledby={titleId} className="tw:flex tw:flex-col tw:gap-3">
      <h3 id={titleId} className="tw:text-base tw:font-semibold">
        {t("goodsCheck.title")}
      </h3>
      {problem ? (
        <Callout iconName="warning">{t(`goodsCheck.${problem}`)}</Callout>
      ) : (
        <p>{t(counted ? "goodsCheck.allArrived" : "goodsCheck.notCounted")}</p>
      )}
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {lines.map((line) => {
          const { arrived, returned, damaged: broken } = line;
          // Null for `arrived` means not counted, while 0 is a count. Ordered 10, arrived 8,
          // returned null and damaged 2 gives a line with 10, 8 and 0, then the damage note; with
          // no damage the note is false and is filtered out.
          const notes = [
            arrived === null
              ? t("goodsCheck.lineNotCounted", { ordered: line.ordered })
              : t("goodsCheck.line", { ordered: line.ordered, arrived, returned: returned ?? 0 }),
            broken > 0 && t("goods.damaged", { count: broken }),
          ];
          return (
            <li key={line.lineId}>
              <div>{line.name}</div>
              <div className="tw:text-sm tw:text-ink-soft">{notes.filter(Boolean).join(" · ")}</div>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
