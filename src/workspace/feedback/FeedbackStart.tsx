/*
 * Explains the standard survey before one exists and lets a manager create it. The list of what it
 * asks is fitted to the event: three fixed points, then the kinds of things it has enough of to
 * rate. A switch adds a second survey for people who missed the event, and its state is read at
 * the moment the button is pressed. Viewers without the right to manage see the explanation
 * without button or switch.
 */
import { useState } from "react";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { feedbackWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import type { FeedbackOverview } from "./feedback";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";
import { useUsualSendTime } from "./useUsualSendTime";

/**
 * Keys into the overview's item counts and endings of the start.rates texts, in the order they are
 * listed.
 */
const RATED_KINDS = ["stages", "artists", "stands"];

interface FeedbackStartProps {
  eventId: string;
  overview: FeedbackOverview;
  canManage: boolean;
}

/** Before there is any survey: what the standard one asks, and the button that sets it up. */
export function FeedbackStart({ eventId, overview, canManage }: FeedbackStartProps) {
  const { t, eventTimeLabel } = useFeedbackLabels();
  const { create } = useFeedbackMutations(eventId);
  // A cancelled event hides the note on who is asked and when; the rest of the panel stays.
  const isCancelled = isEventCancelled(useOpenEvent());
  // Off at first, so a plain click creates the survey for those who attended and nothing more.
  const [alsoMissed, setAlsoMissed] = useState(false);
  const { items, event } = overview;
  const usual = useUsualSendTime(overview);
  // The comparison adds 1 to the threshold for stages alone: one stage isn't listed but two are,
  // while a single artist or stand is enough. With counts of 1 stage, 3 artists and no entry for
  // stands, just "artists" remains, as a missing count is taken as 0.
  const rated = RATED_KINDS.filter((kind) => (items[kind] ?? 0) > Number(kind === "stages"));
  return (
    <SurfaceCard data-walkthrough={feedbackWalkthrough.anchors.start}>
      <EmptyState
        iconName="statistics"
        titleAs="h2"
        title={t("start.title")}
        description={t("start.body")}
        actions={
          canManage && (
            <Button
              data-confirms
              isLoading={create.isPending}
              onClick={() => create.start(alsoMissed ? ["attended", "missed"] : ["attended"])}
            >
              {t("start.useStandard")}
            </Button>
          )
        }
      />
      <div className="tw:mx-auto tw:flex tw:max-w-[64ch] tw:flex-col tw:gap-4">
        <ul className="tw:list-disc tw:pl-5">
          <li>{t("start.asksOverall")}</li>
          <li>{t("start.asksRecommend")}</li>
          <li>{t("start.asksComments")}</li>
          {rated.map((kind) => (
            <li key={kind}>{t(`start.rates.${kind}`, { count: items[kind] })}</li>
          ))}
        </ul>
        {!isCancelled && <Callout>{t("start.who", { time: eventTimeLabel(usual), timezone: event.timezone })}</Callout>}
        {canManage && (
          <SwitchField
            id="feedback-also-missed"
            label={t("start.alsoMissed")}
            description={t("start.alsoMissedHelp")}
            checked={alsoMissed}
            onChange={(_, isOn) => setAlsoMissed(isOn)}
          />
        )}
      </div>
    </SurfaceCard>
  );
}
