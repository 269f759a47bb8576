/*
 * Lists requests as rows and shows a bar for deciding several once some are chosen. The selection
 * belongs to this list, whereas the sending and the busy marks belong to `deciding`. Rows and bar
 * use the same handlers: a row passes one approval, the bar passes the chosen ones as separate
 * arguments.
 */
import { Button } from "@/kit/actions/Button";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { useRowSelection } from "../useRowSelection";
import { ApprovalRow } from "./ApprovalRow";
import type { Approval } from "./approvals";
import { useApprovalLabels } from "./useApprovalLabels";
import type { Deciding } from "./useDeciding";

interface RequestListProps {
  label: string;
  requests: Approval[];
  deciding: Deciding;
  onOpen: (approval: Approval) => void;
}

/**
 * The same test serves the checkbox, the selection and the count in the bar, so these can't
 * disagree.
 */
const isDecidable = ({ canDecide, canOverride }: Approval) => canDecide || canOverride;

/** Requests, of which several can be decided at once. */
export function RequestList({ label, requests, deciding, onOpen }: RequestListProps) {
  const { t } = useApprovalLabels();
  // `rows` and `filtered` are the same because the caller has already filtered the requests.
  const { selectedIds, toggleSelected, clearSelection, ...selection } = useRowSelection({
    rows: requests,
    filtered: requests,
    selectableFilter: isDecidable,
  });
  // What somebody has decided meanwhile no longer counts.
  const chosen = selection.selectedRows.filter(isDecidable);
  // A single request that the user can only override switches the whole bar. With three chosen,
  // two of them the user's own, it offers just `onDecideForThem`, for all three. `every` is also
  // true of an empty list, but then the bar isn't shown.
  const isOwn = chosen.every(({ canDecide }) => canDecide);
  return (
    <>
      <ul aria-label={label} className="tw:flex tw:flex-col tw:gap-2">
        {requests.map((approval) => (
          <ApprovalRow
            key={approval.id}
            approval={approval}
            selectable={isDecidable(approval)}
            selected={selectedIds.has(approval.id)}
            busy={deciding.isBusy(approval)}
            onToggle={({ id }) => toggleSelected(id)}
            onApprove={deciding.onApprove}
            onDecline={deciding.onDecline}
            onDecideForThem={deciding.onDecideForThem}
            onOpen={onOpen}
          />
        ))}
      </ul>
      {chosen.length > 0 && (
        <SelectionFrame
          aria-label={label}
          count={t("selection.count", { count: chosen.length })}
          clearLabel={t("selection.clear")}
          onClear={clearSelection}
        >
          {isOwn ? (
            <>
              <Button size="sm" variant="tertiary" onClick={() => deciding.onDecline(...chosen)}>
                {t("selection.decline")}
              </Button>
              <Button
                size="sm"
                data-confirms
                isLoading={chosen.some(deciding.isBusy)}
                onClick={() => deciding.onApprove(...chosen)}
              >
                {t("selection.approve")}
              </Button>
            </>
          ) : (
            <Button size="sm" onClick={() => deciding.onDecideForThem(...chosen)}>
              {t("actions.decideForThem")}
            </Button>
          )}
        </SelectionFrame>
      )}
    </>
  );
}
