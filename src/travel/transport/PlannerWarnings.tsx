/*
 * Lists the warnings of a day's plan in a callout, each in words and, where possible, with a
 * button that opens a trip it concerns. The wording and the search for that trip both use the
 * pickups given here, so warnings and pickups have to belong to the same plan.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { groundTransportWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { isTrip, type Pickup, type PlanWarning } from "./ground-day";
import { usePlanWords } from "./usePlanWords";

interface PlannerWarningsProps {
  warnings: PlanWarning[];
  pickups: Pickup[];
  /** Opens a trip to change it. */
  onOpen?: (pickup: Pickup) => void;
  actions?: ReactNode;
}

/** What doesn't fit in a day's plan. */
export function PlannerWarnings({ warnings, pickups, onOpen, actions }: PlannerWarningsProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  const wordsOf = usePlanWords(pickups);
  // Stands below the hooks because React needs them called in each render, also in one without
  // warnings.
  if (!warnings.length) return null;
  return (
    <Callout iconName="warning" data-walkthrough={groundTransportWalkthrough.anchors.warnings}>
      <strong>{t("warningsTitle", { count: warnings.length })}</strong>
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-1.5">
        {warnings.map((warning) => {
          // Only the first trip key counts: a warning about two trips opens the first. If that
          // trip isn't among the pickups, the warning shows without a button.
          const first = pickups.find(isTrip(warning.tripKeys[0] ?? ""));
          return (
            <li
              key={warning.code + warning.tripKeys.join()}
              className="tw:flex tw:items-center tw:justify-between tw:gap-3"
            >
              {wordsOf(warning)}
              {onOpen && first && (
                <Button size="sm" variant="tertiary" onClick={() => onOpen(first)}>
                  {t("change")}
                </Button>
              )}
            </li>
          );
        })}
      </ul>
      {actions}
    </Callout>
  );
}
