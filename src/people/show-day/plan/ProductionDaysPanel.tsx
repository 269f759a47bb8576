/*
 * Lists the days of the event as buttons that choose which plan is open, and lets managers add,
 * edit or delete days. The chosen day lives with the parent: clicks, saved dialogs and deletions
 * all report through onChoose, and the new choice comes back as a prop. The panel itself only
 * keeps which dialog is open. The row menu acts on the chosen day alone, so a day must be opened
 * before it can be edited or deleted.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { EventDayFormModal } from "@/artists/EventDayFormModal";
import { eventDays, type EventDayRecord } from "@/artists/event-days";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useCollection } from "@/workspace/useCollection";
import { useRemoval } from "@/workspace/useRemoval";
import { useShowDayLabels } from "../useShowDayLabels";
import { ProductionDayDialog } from "./ProductionDayDialog";
import type { ShowDay } from "../show-days";

interface ProductionDaysPanelProps {
  days: ShowDay[];
  today: string;
  /** The day whose plan is open. */
  chosen: string;
  canManage: boolean;
  /**
   * Takes a date, or "" after a deletion to say that no day is chosen any more.
   */
  onChoose: (day: string) => void;
}

/** All days on which somebody works on site, each as the way to its plan. */
export function ProductionDaysPanel({ days, today, chosen, canManage, onChoose }: ProductionDaysPanelProps) {
  const { t, dayLabel } = useShowDayLabels();
  // The wording for editing and deleting a day comes from the schedule's translations, as these
  // actions work on the same event-day records.
  const { t: ofSchedule } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const [isAdding, setAdding] = useState(false);
  // Holds the record as it was when the menu was used, so the edit dialog keeps its day even if
  // another one is chosen meanwhile.
  const [edited, setEdited] = useState<EventDayRecord>();
  // Undefined when the chosen date isn't listed or has no event-day record behind it. The row menu
  // is then left out, as there is nothing to edit or delete.
  const record = days.find(({ date }) => date === chosen)?.record;
  const { remove } = useCollection(eventDays);
  // The choice is cleared only after the removal has succeeded, so a failed one leaves the user on
  // the same day. Without the clearing the parent would go on asking for a date that no longer
  // exists. The second argument builds the question from the day in hand.
  const removal = useRemoval({ remove: (day: EventDayRecord) => remove(day).then(() => onChoose("")) }, ({ date }) => ({
    title: ofSchedule("deleteDay.title", { day: dayLabel(date) }),
    message: ofSchedule("deleteDay.message"),
    label: ofSchedule("deleteDay.confirm"),
  }));
  // Each button is marked as pressed when its date is the chosen one. Show days carry no badge, so
  // the others stand out, and a kind without a translation is shown by its raw name, which is
  // passed as the default text.
  return (
    <Card
      icon="calendar-2"
      title={t("productionDays.listTitle")}
      rightAction={
        canManage && (
          <div className="tw:flex tw:items-center tw:gap-2">
            <Button
              size="sm"
              variant="tertiary"
              data-walkthrough={runOfShowWalkthrough.anchors.productionDays}
              onClick={() => setAdding(true)}
            >
              {t("productionDays.add")}
            </Button>
            {record && (
              <RowMenu
                name={dayLabel(record.date)}
                actions={[
                  { label: ofSchedule("actions.editEventDay"), onClick: () => setEdited(record) },
                  {
                    label: ofSchedule("deleteDay.confirm"),
                    variant: "danger",
                    // Goes through the removal hook and not straight to the collection's remove,
                    // so that its question, drawn at the end of the card, comes into play.
                    onClick: () => removal.remove(record),
                  },
                ]}
              />
            )}
          </div>
        )
      }
    >
      <ul className="tw:flex tw:flex-wrap tw:gap-2">
        {days.map(({ date, kind }) => (
          <li key={date}>
            <Button
              size="sm"
              variant={date === chosen ? "tertiary" : "ghost"}
              aria-pressed={date === chosen}
              endIcon={
                kind !== "show" && <Badge size="small" variant="pill" text={t(`productionDays.kinds.${kind}`, kind)} />
              }
              onClick={() => onChoose(date)}
            >
              {dayLabel(date)}
            </Button>
          </li>
        ))}
      </ul>
      {isAdding && (
        <ProductionDayDialog days={days} today={today} onSaved={onChoose} onClose={() => setAdding(false)} />
      )}
      {edited && <EventDayFormModal day={edited} onSaved={onChoose} onClose={() => setEdited(undefined)} />}
      {removal.dialog}
    </Card>
  );
}
