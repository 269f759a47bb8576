import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useShowDayLabels } from "../useShowDayLabels";
import { ProductionDayDialog } from "./ProductionDayDialog";
import type { ShowDay } from "../show-days";

interface ProductionDaysPanelProps {
  days: ShowDay[];
  today: string;
  /** The day whose plan is open. */
  chosen: string;
  canManage: boolean;
  onChoose: (day: string) => void;
}

/** All days on which somebody works on site, each as the way to its plan. */
export function ProductionDaysPanel({ days, today, chosen, canManage, onChoose }: ProductionDaysPanelProps) {
  const { t, dayLabel } = useShowDayLabels();
  const [isAdding, setAdding] = useState(false);
  return (
    <Card
      icon="calendar-2"
      title={t("productionDays.listTitle")}
      rightAction={
        canManage && (
          <Button
            size="sm"
            variant="tertiary"
            data-walkthrough={runOfShowWalkthrough.anchors.productionDays}
            onClick={() => setAdding(true)}
          >
            {t("productionDays.add")}
          </Button>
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
    </Card>
  );
}
