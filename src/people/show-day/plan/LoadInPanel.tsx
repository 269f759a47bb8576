import { Card } from "@/kit/layout/Card";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import { PanelRow } from "../PanelRow";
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
      <ul className="tw:divide-y tw:divide-line">
        {slots.map(({ id, startsLocal, endsLocal, label, booked, capacity, vehicles, traders }) => {
          const more = booked - traders.length;
          const names = traders.map(({ businessName }) => businessName).join(comma());
          return (
            <PanelRow
              key={id}
              name={[format.clockRange(startsLocal, endsLocal), label].filter(Boolean).join(" · ")}
              notes={[
                t("loadIn.booked", { booked, capacity }),
                vehicles > 0 && t("loadIn.vehicles", { count: vehicles }),
              ]}
            >
              <p className="tw:text-sm tw:text-ink-soft tw:empty:hidden">
                {names}
                {more > 0 && ` ${t("loadIn.more", { count: more })}`}
              </p>
            </PanelRow>
          );
        })}
      </ul>
    </Card>
  );
}
