// An agreement looks the same to the brand and to its provider. The texts are in the "banking" catalogue.
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { formatSplit, type CapitalRepaymentAgreement, type CapitalTotals } from "./capital-records";

export const AgreementBadge = ({ state }: { state: string }) => (
  <StatusBadge status={state} texts="banking:capitalRepayment.state" />
);

/**
 * With no `state` given, totals count as started, because `undefined` is neither "pending" nor
 * "rejected".
 */
interface Standing {
  state?: string;
}

/** Nothing is owed on an agreement before the brand's yes, or after its no. */
export const hasStarted = ({ state }: Standing): boolean => state !== "pending" && state !== "rejected";

/** Each figure with the name of its text. */
export function figuresOf(totals: CapitalTotals & Standing): [name: string, decimal: string][] {
  // The order here is the order of the result. `maximumRepayment` goes under the name
  // `totalToRepay`, which the filter below relies on.
  const figures: [name: string, decimal: string][] = [
    ["advanced", totals.advanced],
    ["totalToRepay", totals.maximumRepayment],
    ["repaid", totals.repaid],
    ["inProgress", totals.inProgress],
    ["remaining", totals.remaining],
  ];
  // A pending or rejected agreement keeps one figure, the total to repay; in another state all
  // five are given, zeros included.
  return figures.filter(([name]) => hasStarted(totals) || name === "totalToRepay");
}

/**
 * Catch-up states that get a row in the terms; with another state, or no catch-up at all, the row
 * is left out.
 */
const CATCH_UP_STATES = new Set(["pending", "processing", "attention_required", "completed"]);

interface TermsProps {
  agreement: CapitalRepaymentAgreement;
  /** Further facts, which go first. */
  children?: ReactNode;
}

/**
 * Renders the facts of an agreement with the caller's `children` ahead of them. Missing facts are
 * treated in two ways: an absent contract reference shows as a dash, whereas an absent catch-up
 * start or reason drops its row.
 */
export function AgreementTerms({ agreement, children }: TermsProps) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  const format = useFormat();
  // `splitType` picks the sentence around the share, while `eventScope` serves just as the
  // fallback where the agreement has no event name.
  const { eventScope, catchUp, catchUpFrom, splitType } = agreement;
  return (
    <DefinitionList>
      {children}
      <DefinitionItem label={t("contractReference")}>{agreement.contractReference || "—"}</DefinitionItem>
      <DefinitionItem label={t("share")}>
        {t(`shareOf.${splitType}`, { share: formatSplit(agreement, format) })}
      </DefinitionItem>
      <DefinitionItem label={t("sourceLabel")}>{t(`source.${agreement.repaymentSource}`)}</DefinitionItem>
      <DefinitionItem label={t("scopeLabel")}>{agreement.eventName || t(`scope.${eventScope}`)}</DefinitionItem>
      {catchUpFrom && <DefinitionItem label={t("catchUpFrom")}>{format.moment(catchUpFrom)}</DefinitionItem>}
      {catchUp && CATCH_UP_STATES.has(catchUp.state) && (
        <DefinitionItem label={t("catchUpLabel")}>
          {t(`catchUp.${catchUp.state}`)}
          {catchUp.retryAt && ` · ${t("retryAt", { at: format.moment(catchUp.retryAt) })}`}
        </DefinitionItem>
      )}
      <DefinitionItem label={t("proposedOn")}>{format.day(agreement.createdAt)}</DefinitionItem>
      {agreement.reason && (
        <DefinitionItem label={t("reason")} className="tw:col-span-full">
          {agreement.reason}
        </DefinitionItem>
      )}
    </DefinitionList>
  );
}
