/*
 * Lists the items in the order they come in. A done one stays, struck through and with a badge in
 * place of its due date; an open one shows the date if it has one.
 */
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import type { StillNeededItem } from "./organisations";
import { useOrganisationLabels } from "./useOrganisationLabels";

/** What an organisation still has to do before the event. */
export function StillNeededList({ items }: { items: readonly StillNeededItem[] }) {
  const { t, dateTimeLabel, stillNeededLabel } = useOrganisationLabels();
  // Asks for no items at all, not for none left to do: three items that are all done still show as
  // a list.
  if (!items.length) return <p className="tw:text-ink-soft">{t("stillNeeded.none")}</p>;
  return (
    <ul className="tw:flex tw:flex-col tw:gap-2">
      {items.map((item) => (
        <li key={item.key} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <span className={cn(item.done && "tw:text-ink-soft tw:line-through")}>{stillNeededLabel(item)}</span>
          {item.done ? (
            <Badge variant="success" text={t("stillNeeded.done")} />
          ) : (
            item.dueAt && (
              <span className="tw:text-sm tw:text-ink-soft">
                {t("stillNeeded.due", { date: dateTimeLabel(item.dueAt) })}
              </span>
            )
          )}
        </li>
      ))}
    </ul>
  );
}
