import { useState } from "react";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../later-dialog";
import type { PortalPartProps } from "./advance-link";
import { useWithdrawAsk } from "./useAdvancePortalActions";

const AskDialog = laterDialog(async () => (await import("./AskDialog")).AskDialog);

/** How much an act gets, and what its team has asked for on top. */
export function Allowances({ token, page }: PortalPartProps) {
  const { t, kindLabel, allowanceLine } = useAdvancePlanLabels();
  const { inSentence } = useFormat();
  const withdraw = useWithdrawAsk(token);
  const [askedKind, setAskedKind] = useState("");
  const { allowances, advance, organiser } = page;
  const { items, requests } = allowances;
  const canAsk = !advance.signedOff;
  if (!items.length && !requests.length) return null;
  return (
    <Card
      title={t("portal.allowances.title")}
      subtitle={t("portal.allowances.intro", { organiser: organiser?.name })}
      data-walkthrough="em-advance-plan-portal-allowances"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <ul className="tw:divide-y tw:divide-line">
        {items.map((item) => (
          <li key={item.kind} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:py-2.5">
            <div className="tw:min-w-40 tw:flex-1">
              <p className="tw:font-medium">{kindLabel(item.kind)}</p>
              <p className={cn("tw:text-sm", item.over ? "tw:text-caution" : "tw:text-ink-soft")}>
                {allowanceLine(item)}
              </p>
            </div>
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
          </li>
        ))}
      </ul>
      {requests.map((ask) => (
        <div key={ask.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <span className="tw:wrap-anywhere">
            {t("portal.asks.line", { count: ask.quantity, kind: inSentence(kindLabel(ask.kind)) })}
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
      <AskDialog isOpen={!!askedKind} token={token} kind={askedKind} onClose={() => setAskedKind("")} />
    </Card>
  );
}
