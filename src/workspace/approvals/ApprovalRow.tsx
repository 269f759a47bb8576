/*
 * Draws a request as one row of a list, and holds the badge and the decision buttons that the
 * details drawer uses too. Nothing here keeps state: the parent says whether a row is selected or
 * busy, and clicks hand the whole approval back through callbacks. Which buttons appear follows
 * from the approval's `status`, `canDecide` and `canOverride`.
 */
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { ApprovalFacts } from "../ApprovalFacts";
import type { Approval } from "./approvals";
import { useApprovalLabels } from "./useApprovalLabels";

interface ApprovalRowProps {
  approval: Approval;
  /**
   * Governs the checkbox alone; the buttons go by the approval itself.
   */
  selectable: boolean;
  selected: boolean;
  /** Its decision is being sent. */
  busy: boolean;
  onToggle: (approval: Approval) => void;
  onApprove: (approval: Approval) => void;
  onDecline: (approval: Approval) => void;
  onDecideForThem: (approval: Approval) => void;
  onOpen: (approval: Approval) => void;
}

/**
 * `does` gathers the four remaining callbacks. They are spread into `DecisionButtons` together,
 * which doesn't read `onOpen`; the details button calls that one.
 */
export function ApprovalRow({ approval, selectable, selected, busy, onToggle, ...does }: ApprovalRowProps) {
  const { t, titleOf, standing } = useApprovalLabels();
  const { subject, facts } = approval;
  // While a request waits, the details button is a ghost, so that it stays quieter than the
  // decision buttons beside it.
  const isPending = approval.status === "pending";
  return (
    <SurfaceCard
      as="li"
      aria-label={titleOf(approval)}
      className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-4 tw:gap-y-3 tw:md:p-4"
    >
      {selectable && (
        <TwCheckbox
          aria-label={t("row.select", { name: subject.name })}
          checked={selected}
          onChange={() => onToggle(approval)}
          className="tw:mt-0.5"
        />
      )}
      <div className="tw:flex tw:min-w-0 tw:grow tw:basis-64 tw:flex-col tw:gap-1">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <span className="tw:min-w-0 tw:font-medium tw:wrap-anywhere">{titleOf(approval)}</span>
          <ApprovalBadge approval={approval} />
        </div>
        {subject.detail && <p className="tw:text-ink-soft tw:wrap-anywhere">{subject.detail}</p>}
        <ApprovalFacts facts={facts} />
        <p className="tw:text-sm tw:text-ink-soft">{standing(approval)}</p>
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <DecisionButtons {...does} {...{ approval, busy }} />
        <Button size="sm" variant={isPending ? "ghost" : "tertiary"} onClick={() => does.onOpen(approval)}>
          {t("actions.details")}
        </Button>
      </div>
    </SurfaceCard>
  );
}

/**
 * Shows one badge at most. A decided request shows its status even if it is still marked urgent,
 * and a waiting one shows nothing unless it is urgent.
 */
export function ApprovalBadge({ approval }: { approval: Approval }) {
  const { t } = useApprovalLabels();
  const { status, urgent, urgentReason } = approval;
  if (status !== "pending") return <StatusBadge size="small" status={status} texts="eventApprovals:status" />;
  if (!urgent) return null;
  // A reason other than `deadline_soon`, or none, gets the text about waiting.
  const reason = urgentReason === "deadline_soon" ? "row.urgentDeadline" : "row.urgentWaiting";
  return <Badge size="small" variant="danger" text={t(reason)} />;
}

/**
 * Picked from the row's props, so that the callbacks keep the same signatures in both places.
 */
interface DecisionButtonsProps extends Pick<
  ApprovalRowProps,
  "approval" | "busy" | "onApprove" | "onDecline" | "onDecideForThem"
> {
  /** Nothing else on the screen asks for a decision. */
  isMain?: boolean;
}

/** What this user can do about a request that waits. */
export function DecisionButtons({
  approval,
  busy,
  isMain,
  onApprove,
  onDecline,
  onDecideForThem,
}: DecisionButtonsProps) {
  const { t } = useApprovalLabels();
  // Comes before the rights are looked at, so a decided request offers no buttons even if
  // `canDecide` or `canOverride` is still set.
  if (approval.status !== "pending") return null;
  // The user's own say goes before an override: with both rights, only approve and decline are
  // offered. While `busy`, approve shows the loading state and decline is disabled, whichever of
  // the two was chosen.
  if (approval.canDecide)
    return (
      <>
        <Button
          size="sm"
          variant={isMain ? "primary" : "tertiary"}
          isLoading={busy}
          data-confirms
          onClick={() => onApprove(approval)}
        >
          {t("actions.approve")}
        </Button>
        <Button size="sm" variant="tertiary" disabled={busy} onClick={() => onDecline(approval)}>
          {t("actions.decline")}
        </Button>
      </>
    );
  return approval.canOverride ? (
    <Button size="sm" variant="tertiary" disabled={busy} onClick={() => onDecideForThem(approval)}>
      {t("actions.decideForThem")}
    </Button>
  ) : null;
}
