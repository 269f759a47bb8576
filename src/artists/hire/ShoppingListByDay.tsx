/*
 * Renders one card per day with the items needed on it, their quantities and the places they go
 * to. Days and lines appear in the order they are given, without sorting or merging, and printing
 * is left to the parent, which is told only the day.
 */
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { labelled } from "@/kit/values/labelled";
import type { StageRecord } from "../stages";
import { useHireListsFormat } from "../useHireListsFormat";
import type { ShoppingDay } from "./hire";
import { useShoppingPlaces } from "./useShoppingPlaces";

interface ShoppingListByDayProps {
  days: readonly ShoppingDay[];
  stages: readonly StageRecord[];
  onPrintDay: (day: string) => void;
}

/** What has to be there on each day, and in which dressing room. */
export function ShoppingListByDay({ days, stages, onPrintDay }: ShoppingListByDayProps) {
  const { t, longDay } = useHireListsFormat();
  // Made once from the stages and then asked for each line below.
  const placesOf = useShoppingPlaces(stages);
  if (!days.length)
    return (
      <EmptyState iconName="calendar-2" title={t("shopping.noDaysTitle")} description={t("shopping.noDaysBody")} />
    );
  // The day string is the React key, the source of the heading and what onPrintDay receives, so a
  // day may occur only once among the days.
  return days.map((day) => (
    <Card
      key={day.day}
      title={longDay(day.day)}
      rightAction={
        <Button
          size="sm"
          variant="tertiary"
          startIcon={<Icon name="printer" size={16} />}
          aria-label={labelled(t("actions.print"), longDay(day.day))}
          onClick={() => onPrintDay(day.day)}
        >
          {t("actions.print")}
        </Button>
      }
    >
      <ul>
        {day.lines.map((line) => (
          <li
            key={line.lineId}
            className="tw:flex tw:items-baseline tw:justify-between tw:gap-4 tw:border-t tw:border-line tw:py-2.5"
          >
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {line.name}
              <span className="tw:block tw:text-sm tw:text-ink-soft">{placesOf(line)}</span>
            </span>
            <span className="tw:font-medium tw:tabular-nums">{line.quantity}</span>
          </li>
        ))}
      </ul>
    </Card>
  ));
}
