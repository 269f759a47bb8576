/*
 * Shows how many people have said that they still come, and names those who were asked but haven't
 * answered. The figures, the number still to ask and the setting for automatic sending come from a
 * summary query, while the names are worked out from the shifts of the workspace. Asking runs
 * through the shared offer actions, and its button needs both the right to manage and somebody to
 * ask.
 */
import { useQuery } from "@tanstack/react-query";
import { Link } from "react-router";
import { useEventNow } from "@/artists/useEventNow";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Part } from "@/kit/layout/Part";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useFirstRows } from "@/kit/table/useFirstRows";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { shifts, type ShiftPlace } from "../shifts";
import { usePeopleLabels } from "../usePeopleLabels";
import { useTeamNames } from "../useTeamNames";
import type { RotaViewProps } from "./RotaSection";
import { stillComingQuery } from "./rota";
import { useShiftOfferActions } from "./useShiftOfferActions";

/**
 * Somebody who was never asked isn't waiting, so a confirmed place counts only with a time of
 * asking and no answer. Statuses other than these two never count.
 */
const hasNotAnswered = ({ status, stillComing }: ShiftPlace) =>
  ["invited", "confirmed"].includes(status) && !!stillComing.askedAt && !stillComing.answer;

/** Asks the people on the rota whether they still come, and counts what they said. */
export function StillComingCard({ eventId, canManage }: RotaViewProps) {
  const { t, format, when } = usePeopleLabels();
  const { teamLabel } = useTeamNames();
  const summary = useQuery(stillComingQuery(eventId));
  const { askStillComing } = useShiftOfferActions(eventId);
  // With 0 until the summary is there, the button to ask stays hidden while it loads.
  const { due = 0, autoSend } = summary.data ?? {};
  const now = useEventNow();
  // Takes only shifts that start after now, so one under way is left out. Sorting comes before the
  // places are drawn out, which puts the most urgent first; somebody with two such shifts is
  // listed for each.
  const silent = useCollection(shifts)
    .rows.filter(({ status, startsAt }) => status !== "cancelled" && startsAt > now)
    .toSorted((one, other) => one.startsAt.localeCompare(other.startsAt))
    .flatMap((shift) => shift.assignments.filter(hasNotAnswered).map((place) => ({ place, shift })));
  // The list is sorted by start, so the five shown at first are those whose shifts come soonest.
  const first = useFirstRows(silent, 5);
  // Only the figures wait for the summary; the names below appear without it. The number waiting
  // is the summary's own and isn't counted from those names.
  return (
    <Card
      data-walkthrough="em-offers-still-coming"
      contentClassName="tw:flex tw:flex-col tw:gap-5"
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
      {silent.length > 0 && (
        <Part title={t("stillComing.waiting")}>
          <RecordList>
            {first.rows.map(({ place, shift }) => (
              <RecordRow
                key={place.assignmentId}
                title={<Link to={sectionAddress(eventId, "rota", { shift: shift.id })}>{place.personName}</Link>}
                notes={[when(shift), shift.role || teamLabel(shift.department ?? "")]}
              />
            ))}
          </RecordList>
          <ShowMoreButton of={first} />
        </Part>
      )}
    </Card>
  );
}
