/*
 * Shows how an event sells beside its last edition, or why there is nothing to compare. The status
 * in the answer decides the content: ready draws the figures, preparing shows a callout and asks
 * again on a timer, and the remaining statuses become empty states. Their button and the one at
 * the card's edge both set isChoosing, which opens the dialog with the loaded answer as its
 * starting point.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { comma } from "@/kit/values/sentences";
import { eventComparisonWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { failureStatus } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { EditionComparison } from "./EditionComparison";
import { comparisonQuery, type EventComparison } from "./last-edition";
import { LastEditionDialog } from "./LastEditionDialog";

const { anchors } = eventComparisonWalkthrough;
const PREPARING_POLL_MS = 10_000;

interface ComparisonCardProps {
  eventId: string;
  brandId?: string;
  forbiddenView: ReactNode;
}

export function ComparisonCard({ eventId, brandId, forbiddenView }: ComparisonCardProps) {
  const { t } = useTranslation("eventComparison");
  // This alone doesn't show the dialog: the latest data must also have canChange, so a refetch
  // that takes the right away takes the dialog away too.
  const [isChoosing, setChoosing] = useState(false);
  const { data, error, isPending, isFetching, refetch } = useQuery({
    ...comparisonQuery(eventId),
    // Asks again every 10 seconds, but only while the answer says preparing. Before the first
    // answer, for another status and after an error the result is false, which stops the timer;
    // after an error the retry button takes over.
    refetchInterval: ({ state }) => state.data?.status === "preparing" && !state.error && PREPARING_POLL_MS,
  });
  useWalkthrough(eventComparisonWalkthrough, { enabled: data?.status === "ready", skipIfActive: true });
  // A 403 hands the whole card over to the caller's view, while other failures are drawn inside
  // the card. It comes after the hooks so that their order doesn't change between renders.
  if (failureStatus(error) === 403) return forbiddenView;

  // Gives no button while nothing is loaded or when the viewer may not change the comparison.
  const choose = (label: string) => data?.canChange && <Button onClick={() => setChoosing(true)}>{label}</Button>;

  function content({ status, canChange, setting: { updatedByName: name }, comparison }: EventComparison) {
    if (status === "ready") return <EditionComparison figures={comparison} />;
    if (status === "preparing") return <Callout role="status">{t("state.preparing")}</Callout>;
    // Picks the text keys by status. For not_compared with a name the description is
    // notComparedBy, which can say who did it; without a name it is notComparedBody. For
    // no_last_edition the text follows canChange, since a viewer without that right gets no button
    // to act on.
    const [title, description, button] = {
      not_compared: ["notComparedTitle", name ? "notComparedBy" : "notComparedBody", "compareAgain"],
      no_last_edition: ["noLastTitle", canChange ? "noLastBody" : "noLastReadOnly", "choose"],
      last_edition_unavailable: ["unavailableTitle", "unavailableBody", "choose"],
    }[status];
    return (
      <EmptyState
        iconName={status === "last_edition_unavailable" ? "warning" : "statistics"}
        title={t(`empty.${title}`)}
        description={t(`empty.${description}`, { name })}
        actions={choose(t(`card.${button}`))}
      />
    );
  }

  // After a failed refetch the query can hold both data and error. The error wins, so the earlier
  // figures give way to the retry view.
  return (
    <Card
      title={t("title")}
      subtitle={(data?.status === "ready" || data?.status === "preparing") && <ComparedWith {...data} />}
      data-walkthrough={anchors.card}
      aria-busy={isPending}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
      rightAction={
        data?.canChange &&
        data.status !== "not_compared" && (
          <Button variant="tertiary" data-walkthrough={anchors.change} onClick={() => setChoosing(true)}>
            {t("card.change")}
          </Button>
        )
      }
    >
      {isPending && <LoadingPanel rows={6} title={t("state.loading")} />}
      {error && (
        <EmptyState
          role="alert"
          iconName="warning"
          title={t("state.errorTitle")}
          description={t("state.errorBody")}
          actions={
            <Button variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
              {t("state.retry")}
            </Button>
          }
        />
      )}
      {data && !error && content(data)}
      {isChoosing && data?.canChange && (
        <LastEditionDialog {...{ eventId, brandId }} comparison={data} onClose={() => setChoosing(false)} />
      )}
    </Card>
  );
}

function ComparedWith({ lastEdition, setting: { updatedByName } }: EventComparison) {
  const { t } = useTranslation("eventComparison");
  const format = useFormat();
  // An empty day or a missing venue name drops out together with its dot, because the separator is
  // written only in front of a fact that exists.
  const { name, startsOn, venueName, how } = lastEdition;
  // A reason without a text of its own reads as reasons.other. An empty list joins to an empty
  // string, for which the suggested line below uses the same fallback.
  const reasons = lastEdition.reasons.map((reason) => t([`reasons.${reason}`, "reasons.other"])).join(comma());
  const chosen = updatedByName ? t("card.chosenBy", { name: updatedByName }) : t("card.chosen");
  return (
    <>
      {t("card.comparedWith")} <span className="tw:font-medium tw:text-ink">{name}</span>
      {[format.day(startsOn, { fallback: "" }), venueName].map((fact) => fact && ` · ${fact}`).join("")}
      <span className="tw:block">
        {how === "suggested" ? t("card.suggested", { reasons: reasons || t("reasons.other") }) : chosen}
      </span>
    </>
  );
}
