/*
 * Draws one approval request: its subject and facts, and then either the two buttons or the
 * decision that was made. It keeps no state and sends nothing; the parent says whether a decision
 * is under way and hears of a press through the callbacks. An empty `decision` means that the
 * request still waits, and once it is set, the urgency badge, the line on step and age and the
 * buttons all go.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { ApprovalFacts } from "@/workspace/ApprovalFacts";
import type { ApprovalRequest } from "./approver-link";

interface RequestCardProps {
  request: ApprovalRequest;
  /** This request's decision is being sent. */
  busy: boolean;
  /** No decision may be sent now. */
  disabled: boolean;
  onApprove: () => void;
  /**
   * Reports the press only. Asking for a reason is up to the parent.
   */
  onDecline: () => void;
}

export function RequestCard({ request, busy, disabled, onApprove, onDecline }: RequestCardProps) {
  const { t } = useTranslation("eventApproverLink");
  const format = useFormat();
  const { subject, decision, step, steps, stepLabel: label, stepStartedAt, requestedAt } = request;

  // The start of the current step comes before the time of the whole request, so a later step
  // doesn't look older than it is.
  const when = format.relative(stepStartedAt || requestedAt, "");
  // Parts that don't apply are falsy and are filtered out before joining. With `steps` 2 the step
  // and the age both appear; with `steps` 1 only the age is left. If neither applies, the
  // paragraph is empty and its class hides it.
  const about = [
    steps > 1 && t(label ? "request.stepLabel" : "request.step", { label, step, steps }),
    when && t("request.asked", { when }),
  ];
  return (
    <SurfaceCard as="article" aria-label={subject.name} className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-x-3 tw:gap-y-2">
        <div className="tw:min-w-0">
          <h2 className="tw:text-lg tw:font-semibold tw:wrap-anywhere">{subject.name}</h2>
          {subject.detail && <p className="tw:text-ink-soft tw:wrap-anywhere">{subject.detail}</p>}
        </div>
        {request.urgent && !decision && (
          <Badge
            size="small"
            variant="pending"
            wrapText
            text={t(request.urgentReason === "deadline_soon" ? "request.urgentDeadline" : "request.urgentWaiting")}
          />
        )}
      </div>
      <ApprovalFacts facts={request.facts} />
      {!decision && <p className="tw:text-sm tw:text-ink-soft tw:empty:hidden">{about.filter(Boolean).join(" · ")}</p>}
      {/* A decided request keeps its place, so that a second tap can't meet the next one's button. */}
      {decision ? (
        <p className="tw:flex tw:items-center tw:gap-2 tw:font-medium">
          <Icon name={decision === "approve" ? "tick-circle" : "cross"} size={18} />
          {t(`request.decided.${decision}`)}
        </p>
      ) : (
        <div className="tw:flex tw:flex-col-reverse tw:gap-2 tw:sm:flex-row tw:sm:justify-end">
          <Button variant="tertiary" disabled={disabled} onClick={onDecline}>
            {t("actions.decline")}
          </Button>
          <Button disabled={disabled} isLoading={busy} onClick={onApprove} data-confirms>
            {t("actions.approve")}
          </Button>
        </div>
      )}
    </SurfaceCard>
  );
}
