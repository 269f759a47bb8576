/*
 * Shows suggested replans as cards and lets those who may decide accept them or put them off. Both
 * answers start the same action with the replan and an isApproved flag. The cards keep no state of
 * their own, so what becomes of an answer shows only through the replans and the pending flag
 * passed in.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { groundTransportWalkthrough } from "@/kit/walkthrough/definitions/travel";
import type { Replan } from "./ground-day";
import type { GroundTransport } from "./useGroundTransport";

interface ReplanCardsProps {
  replans: Replan[];
  /**
   * When false, the cards can still be read but have no buttons.
   */
  canDecide: boolean;
  /**
   * One action serves all the cards, so while it is pending the buttons of every card are
   * disabled, and a second answer can't be started from here before the first is through.
   */
  decide: GroundTransport["decideReplan"];
}

/** Who should drive instead, as Orin suggests after a flight has moved. */
export function ReplanCards({ replans, canDecide, decide }: ReplanCardsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner.replans" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  // Without replans the section goes too, so that no empty labelled region is left on the page.
  if (!replans.length) return null;
  return (
    <section
      aria-label={t("title")}
      data-walkthrough={groundTransportWalkthrough.anchors.replans}
      className="tw:flex tw:flex-col tw:gap-3"
    >
      {replans.map((replan) => {
        // A failed replan keeps its card, with a second badge, and loses the "not now" button.
        // What remains is "try again", which sends the same isApproved: true as approving does, so
        // the action has to accept a replan that has failed before.
        const hasFailed = replan.status === "failed";
        return (
          <NamedItem
            key={replan.proposalId}
            as="article"
            aria-label={replan.title}
            className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3"
          >
            <div className="tw:min-w-48 tw:flex-1">
              <div className="tw:mb-1 tw:flex tw:gap-2">
                <Badge variant="orin" text={t("badge")} />
                {hasFailed && <Badge variant="danger" text={t("notDone")} />}
              </div>
              <div className="tw:font-medium">{replan.title}</div>
              <div className="tw:text-sm tw:text-ink-soft">{replan.summary}</div>
            </div>
            {canDecide && (
              <div className="tw:flex tw:gap-2">
                {!hasFailed && (
                  <Button
                    size="sm"
                    variant="tertiary"
                    data-confirms
                    disabled={decide.isPending}
                    onClick={() => decide.start({ replan, isApproved: false })}
                  >
                    {common("notNow")}
                  </Button>
                )}
                <Button
                  size="sm"
                  data-confirms
                  disabled={decide.isPending}
                  onClick={() => decide.start({ replan, isApproved: true })}
                >
                  {t(hasFailed ? "tryAgain" : "approve")}
                </Button>
              </div>
            )}
          </NamedItem>
        );
      })}
    </section>
  );
}
