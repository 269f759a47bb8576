/*
 * Shows each load-in slot with its time, bookings, vehicles and trader names, and draws nothing at
 * all when there are no slots. Parts that are empty, such as a missing label or zero vehicles, are
 * filtered out before joining, so no stray separator is left.
 */
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { LoadInSlot } from "../run-of-show";

/** When traders arrive to set up. */
export function LoadInPanel({ slots }: { slots: LoadInSlot[] }) {
  const { t, format } = useTraderLabels();
  if (!slots.length) return null;
  return (
    <Card
      icon="basket"
      title={t("loadIn.title")}
      subtitle={t("loadIn.subtitle")}
      data-walkthrough="em-ros-trader-load-in"
    >
      <RecordList>
        {slots.map(({ id, startsLocal, endsLocal, label, booked, capacity, vehicles, traders }) => {
          // Bookings beyond the traders listed by name. With 5 booked and 2 traders named, the row
          // gives both names and "3 more". With none named the text would begin with a space,
          // which the trim below takes off.
          const more = booked - traders.length;
          const names = traders.map(({ businessName }) => businessName).join(comma());
          return (
            <RecordRow
              key={id}
              title={[format.clockRange(startsLocal, endsLocal), label].filter(Boolean).join(" · ")}
              isStacked
              notes={[
                [t("loadIn.booked", { booked, capacity }), vehicles > 0 && t("loadIn.vehicles", { count: vehicles })]
                  .filter(Boolean)
                  .join(" · "),
                more > 0 ? `${names} ${t("loadIn.more", { count: more })}`.trim() : names,
              ]}
            />
          );
        })}
      </RecordList>
    </Card>
  );
}
