/*
 * Sums up the travellers, the contact and the optional extras of a draft, and offers to hold the
 * price or go back. It keeps no state: the parent owns the attempt and passes in its progress and
 * its refusal, and the two buttons report back through callbacks. Which buttons work depends on
 * `refusal`, `isHolding` and `isExpired` taken together.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import type { TravellersDraft } from "./travellers";

interface ReviewStepProps {
  draft: TravellersDraft;
  /**
   * `isOpen` marks an attempt whose outcome is unknown. It blocks going back, so the draft cannot
   * be changed under that attempt, and turns the main button into a retry. Without `words` a
   * general failure text is shown.
   */
  refusal?: { words?: string; isOpen: boolean };
  /**
   * Hides the earlier refusal while a new attempt runs, so an old message is not taken for its
   * result.
   */
  isHolding: boolean;
  /**
   * Blocks a fresh hold, but not the retry of an open attempt: that one may already have gone
   * through, and asking again is how to find out.
   */
  isExpired: boolean;
  onBack: () => void;
  onHold: () => void;
}

const nameOf = (person: { first_name: string; last_name: string }) => `${person.first_name} ${person.last_name}`;

/** The last look before the price is held. While an attempt's outcome is unknown, it can only be asked for again. */
export function ReviewStep({ draft, refusal, isHolding, isExpired, onBack, onHold }: ReviewStepProps) {
  const { t } = useTranslation("organisationTravel");
  const { t: common } = useTranslation();
  const { travellers, holder, purpose, notes, voucher } = draft;
  return (
    <Card
      title={t("steps.review")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      data-walkthrough={teamTravelSearchWalkthrough.anchors.booking}
    >
      <DefinitionList layout="rows">
        <DefinitionItem label={t("travellers")}>{travellers.map(nameOf).join(comma())}</DefinitionItem>
        <DefinitionItem label={t("contact")}>
          {[nameOf(holder), holder.email, holder.phone].filter(Boolean).join(" · ")}
        </DefinitionItem>
        {purpose && <DefinitionItem label={t("purpose")}>{t(purpose)}</DefinitionItem>}
        {notes && <DefinitionItem label={t("notes")}>{notes}</DefinitionItem>}
        {voucher && <DefinitionItem label={t("voucher")}>{voucher}</DefinitionItem>}
      </DefinitionList>
      {refusal && !isHolding && (
        <Callout role="alert" iconName={refusal.isOpen ? "warning" : "error-circle"}>
          {refusal.words ?? t("actionFailed")}
        </Callout>
      )}
      <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-2">
        <Button variant="tertiary" disabled={isHolding || refusal?.isOpen} onClick={onBack}>
          {common("back")}
        </Button>
        <Button data-confirms isLoading={isHolding} disabled={isExpired && !refusal?.isOpen} onClick={onHold}>
          {t(refusal?.isOpen ? "retryHold" : "hold")}
        </Button>
      </div>
    </Card>
  );
}
