/*
 * Lists the takings of one trader, with the event's share and a status on each row, and lets the
 * user open one or enter new ones. The rows come from a query for this event and trader, while two
 * pieces of local state decide what lies on top: the id of the opened takings and whether the
 * entry dialog is shown. Both the drawer and the dialog are told which trader they were opened
 * from.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { EnterTakingsDialog } from "./EnterTakingsDialog";
import { takingsOfTraderQuery } from "./takings";
import { TakingsDrawer } from "./TakingsDrawer";

/**
 * Counted from the front in the order the query gives, so of eight takings the last three are left
 * out.
 */
const MOST_SHOWN = 5;

/** What one trader says that they have sold. */
export function TraderTakingsCard({ trader }: { trader: Trader }) {
  const { t, money, takingsStatus } = useTraderLabels();
  const { eventId } = useWorkspace();
  const takings = useQuery(takingsOfTraderQuery(eventId, trader.id));
  // Holds an id and not the row, and doubles as the sign that the drawer is open. Superseded
  // takings get no button that could set it.
  const [openId, setOpenId] = useState<string>();
  const [isEntering, setEntering] = useState(false);
  // A share of 0 still gets its note, since only null leaves it out. A share without a currency of
  // its own is shown in that of the takings.
  return (
    <Part title={t("takings.title")}>
      <LoadState of={takings} empty={<p className="tw:text-ink-soft">{t("takings.noneYet")}</p>}>
        {(rows) => (
          <RecordList>
            {rows.slice(0, MOST_SHOWN).map(({ id, grossCents, currency, feeCents, feeCurrency, status }) => (
              <RecordRow
                key={id}
                title={money(grossCents, currency)}
                notes={
                  feeCents !== null && t("takings.row.share", { amount: money(feeCents, feeCurrency ?? currency) })
                }
              >
                <StatusBadge status={status} text={takingsStatus(status)} />
                {status !== "superseded" && (
                  <Button size="sm" variant="tertiary" onClick={() => setOpenId(id)}>
                    {t("takings.actions.open")}
                  </Button>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      <Button size="sm" variant="tertiary" fitContent onClick={() => setEntering(true)}>
        {t("takings.actions.enter")}
      </Button>
      {openId && (
        <TakingsDrawer
          eventId={eventId}
          takingsId={openId}
          openedFrom={trader}
          canManage
          onClose={() => setOpenId(undefined)}
        />
      )}
      {isEntering && <EnterTakingsDialog eventId={eventId} trader={trader} onClose={() => setEntering(false)} />}
    </Part>
  );
}
