import { useQuery } from "@tanstack/react-query";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { RotaViewProps } from "./RotaSection";
import { usePeopleLabels } from "../usePeopleLabels";
import { stillComingQuery } from "./rota";
import { useShiftOfferActions } from "./useShiftOfferActions";

/** Asks the people on the rota whether they still come, and counts what they said. */
export function StillComingCard({ eventId, canManage }: RotaViewProps) {
  const { t, format } = usePeopleLabels();
  const summary = useQuery(stillComingQuery(eventId));
  const { askStillComing } = useShiftOfferActions(eventId);
  const { due = 0, autoSend } = summary.data ?? {};
  return (
    <Card
      data-walkthrough="em-offers-still-coming"
      title={t("stillComing.title")}
      subtitle={t(autoSend ? "stillComing.introAuto" : "stillComing.intro")}
      rightAction={
        canManage &&
        due > 0 && (
          <Button
            variant="tertiary"
            data-confirms
            isLoading={askStillComing.isPending}
            onClick={() => askStillComing.start()}
          >
            {t("stillComing.ask", { count: due })}
          </Button>
        )
      }
    >
      <LoadState of={summary} loading={<LoadingPanel title={t("offers.loading")} />}>
        {({ answers }) => (
          <StatStrip
            items={(["yes", "no", "waiting"] as const).map((key) => ({
              key,
              label: t(`stillComing.${key}`),
              value: format.number(answers[key]),
            }))}
          />
        )}
      </LoadState>
    </Card>
  );
}
