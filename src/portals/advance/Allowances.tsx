/*
 * Lists what an act is allowed of each kind, with the requests for more beneath. Until the advance
 * is signed off, a kind can be asked for through AskDialog and a pending request can be taken
 * back. The rows come straight from the page, so a sent or withdrawn request shows here once the
 * page has been loaded anew.
 */
import { useState } from "react";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../later-dialog";
import type { PortalPartProps } from "./advance-link";
import { useWithdrawAsk } from "./useAdvancePortalActions";

/**
 * The dynamic import keeps the dialog's code apart from that of the page, so it can be loaded
 * later.
 */
const AskDialog = laterDialog(async () => (await import("./AskDialog")).AskDialog);

/** How much an act gets, and what its team has asked for on top. */
export function Allowances({ token, page }: PortalPartProps) {
  const { t, kindLabel, askedLabel, allowanceLine } = useAdvancePlanLabels();
  const withdraw = useWithdrawAsk(token);
  // One value does two jobs: it says whether the dialog is open and for which kind. Empty means
  // closed, so a kind must never be an empty string.
  const [askedKind, setAskedKind] = useState("");
  const { allowances, advance, organiser } = page;
  const { items, requests } = allowances;
  // Governs both the asking and the taking back. After a sign-off the requests stay readable with
  // their status and the reason for a refusal.
  const canAsk = !advance.signedOff;
  // Both lists have to be empty for the card to go. With no allowance left but one request made,
  // the card stays, so that the team can still see what became of it.
  if (!items.length && !requests.length) return null;
  return (
    <Card
      title={t("portal.allowances.title")}
      subtitle={t("portal.allowances.intro", { organiser: organiser?.name })}
      data-walkthrough="em-advance-plan-portal-allowances"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <RecordList>
        {items.map((item) => (
          <RecordRow
            key={item.kind}
            title={kindLabel(item.kind)}
            notes={item.over ? <span className="tw:text-caution">{allowanceLine(item)}</span> : allowanceLine(item)}
          >
            {canAsk && (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={labelled(t("portal.asks.askForMore"), kindLabel(item.kind))}
                onClick={() => setAskedKind(item.kind)}
              >
                {t("portal.asks.askForMore")}
              </Button>
            )}
          </RecordRow>
        ))}
      </RecordList>
      {requests.map((ask) => (
        <div key={ask.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <span className="tw:wrap-anywhere">
            {t("portal.asks.line", { count: ask.quantity, kind: askedLabel(ask.kind, items) })}
          </span>
          <StatusBadge size="small" status={ask.status} texts="eventAdvancePlan:asks.status" />
          {ask.status === "declined" && ask.decisionReason && (
            <span className="tw:basis-full tw:text-sm tw:text-ink-soft">
              {t("asks.declinedBecause", { reason: ask.decisionReason })}
            </span>
          )}
          {ask.status === "pending" && canAsk && (
            <Button
              size="xs"
              variant="tertiary"
              data-confirms
              isLoading={withdraw.pendingInput?.id === ask.id}
              onClick={() => withdraw.start(ask)}
            >
              {t("portal.asks.withdraw")}
            </Button>
          )}
        </div>
      ))}
      <AskDialog isOpen={!!askedKind} {...{ token, items }} kind={askedKind} onClose={() => setAskedKind("")} />
    </Card>
  );
}
