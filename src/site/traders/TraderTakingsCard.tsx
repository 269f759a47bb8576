import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { EnterTakingsDialog } from "./EnterTakingsDialog";
import { takingsOfTraderQuery } from "./takings";
import { TakingsDrawer } from "./TakingsDrawer";

const MOST_SHOWN = 5;

/** What one trader says that they have sold. */
export function TraderTakingsCard({ trader }: { trader: Trader }) {
  const { t, money, takingsStatus } = useTraderLabels();
  const { eventId } = useWorkspace();
  const takings = useQuery(takingsOfTraderQuery(eventId, trader.id));
  const [openId, setOpenId] = useState<string>();
  const [isEntering, setEntering] = useState(false);
  return (
    <Part title={t("takings.title")}>
      <LoadState of={takings} empty={<p className="tw:text-ink-soft">{t("takings.noneYet")}</p>}>
        {(rows) => (
          <ul className="tw:divide-y tw:divide-line">
            {rows.slice(0, MOST_SHOWN).map(({ id, grossCents, currency, feeCents, feeCurrency, status }) => (
              <li key={id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:py-2">
                <span className="tw:grow">
                  {[
                    money(grossCents, currency),
                    feeCents !== null && t("takings.row.share", { amount: money(feeCents, feeCurrency ?? currency) }),
                  ]
                    .filter(Boolean)
                    .join(" · ")}
                </span>
                <StatusBadge status={status} text={takingsStatus(status)} />
                {status !== "superseded" && (
                  <Button size="sm" variant="tertiary" onClick={() => setOpenId(id)}>
                    {t("takings.actions.open")}
                  </Button>
                )}
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      <Button size="sm" variant="tertiary" fitContent onClick={() => setEntering(true)}>
        {t("takings.actions.enter")}
      </Button>
      {openId && <TakingsDrawer eventId={eventId} takingsId={openId} canManage onClose={() => setOpenId(undefined)} />}
      {isEntering && <EnterTakingsDialog eventId={eventId} trader={trader} onClose={() => setEntering(false)} />}
    </Part>
  );
}
