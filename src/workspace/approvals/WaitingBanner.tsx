/*
 * Shows how many requests wait for the user, with a button that calls onOpen, and shows nothing
 * while there are none.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { approvalsSummaryQuery } from "./approvals";

interface WaitingBannerProps {
  eventId: string;
  onOpen: () => void;
}

/** Says that requests wait for the user. */
export function WaitingBanner({ eventId, onOpen }: WaitingBannerProps) {
  const { t } = useTranslation("eventApprovals", { keyPrefix: "today" });
  // The empty object stands in until the summary has loaded. Both counts are then undefined, and
  // the check below treats that like zero.
  const { waitingForYou, waitingLongForYou } = useQuery(approvalsSummaryQuery(eventId)).data ?? {};
  if (!waitingForYou) return null;
  // Requests that have waited long add a second sentence and turn the icon into a warning; at
  // zero, `false` takes the sentence's place.
  return (
    <Callout role="status" iconName={waitingLongForYou ? "warning" : "tick-circle"}>
      <span>
        {sentences(
          t("waiting", { count: waitingForYou }),
          !!waitingLongForYou && t("waitingLong", { count: waitingLongForYou }),
        )}
      </span>
      <Button variant="tertiary" size="sm" onClick={onOpen}>
        {t("review")}
      </Button>
    </Callout>
  );
}
