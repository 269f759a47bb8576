/*
 * Shows one request in a drawer: its state and facts, who is awaited, who is asked in turn, and
 * the history. It keeps no state and reads everything from `approval`, so it follows whatever row
 * the parent passes. The decision buttons in the footer use the handlers and busy mark of
 * `deciding`, which the parent shares with its lists.
 */
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { ApprovalFacts } from "../ApprovalFacts";
import { ApprovalBadge, DecisionButtons } from "./ApprovalRow";
import type { Approval } from "./approvals";
import { useApprovalLabels } from "./useApprovalLabels";
import type { Deciding } from "./useDeciding";

interface ApprovalDetailsProps {
  approval: Approval;
  deciding: Deciding;
  onClose: () => void;
}

/** A request with who is asked in turn, and what has been said so far. */
export function ApprovalDetails({ approval, deciding, onClose }: ApprovalDetailsProps) {
  const { t, format, titleOf, decisionLine } = useApprovalLabels();
  // The history shows `decisions` reversed, with the request itself as the last item. It reads
  // newest first only as long as `decisions` is in the order in which they were made. `toReversed`
  // works on a copy, so the list inside `approval` stays as it is.
  const { subject, facts, plan, waitingFor, requestedBy, requestedAt, decisions } = approval;
  // Decides whether the drawer gets a footer at all. `DecisionButtons` chooses the buttons by
  // itself, but the drawer would be handed an element even where that renders nothing.
  const isDecidable = approval.canDecide || approval.canOverride;
  return (
    <Drawer
      open
      isBodyTabStop
      title={titleOf(approval)}
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footerClassName="tw:flex-row-reverse tw:justify-start"
      footer={
        isDecidable && <DecisionButtons {...deciding} isMain approval={approval} busy={deciding.isBusy(approval)} />
      }
    >
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
        <ApprovalBadge approval={approval} />
        {subject.detail && <p className="tw:wrap-anywhere">{subject.detail}</p>}
        <ApprovalFacts facts={facts} />
      </div>
      <DefinitionList>
        {waitingFor.length > 0 && (
          <DefinitionItem label={t("details.waitingFor")}>{format.or(waitingFor)}</DefinitionItem>
        )}
        <DefinitionItem label={t("details.askedInTurn")}>
          <ol>
            {plan.map(({ label, names }, place) => (
              <li key={place}>{label ? t("rules.step", { label, names: format.or(names) }) : format.or(names)}</li>
            ))}
          </ol>
        </DefinitionItem>
      </DefinitionList>
      <Part title={t("history.title")}>
        <Timeline ariaLabel={t("history.title")}>
          {decisions.toReversed().map((decision) => (
            <TimelineItem
              key={decision.at}
              title={decisionLine(decision)}
              tone={decision.decision === "approve" ? "success" : "danger"}
              timestamp={format.moment(decision.at)}
            >
              {decision.reason}
            </TimelineItem>
          ))}
          <TimelineItem
            title={requestedBy ? t("history.asked", { who: requestedBy }) : t("details.asked")}
            timestamp={format.moment(requestedAt)}
          />
        </Timeline>
      </Part>
    </Drawer>
  );
}
