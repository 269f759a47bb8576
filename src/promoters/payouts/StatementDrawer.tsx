/*
 * Shows one statement in a drawer, with its summary, its lines and its history, for both the
 * brand's team and the promoter. Whether `organiser` is passed decides the view: it selects the
 * walkthrough, supplies the name to show and stops lines from opening to their entries. The
 * statement is read by path, and the lines are read separately below that path. If the statement
 * turns out not to exist, the user is told once and `onGone` is called.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { recordQuery } from "@/kernel/cache/queries";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Part } from "@/kit/layout/Part";
import { showToast } from "@/kit/popups/toast";
import { commissionStatementWalkthrough, myPayoutStatementWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { parsePayoutFailure } from "../commission/commission-failures";
import { PayoutRecordState, unlessRefused } from "./PayoutRecordState";
import { StatementLines } from "./StatementLines";
import { StatementSummary } from "./StatementSummary";
import { StatementHistoryList } from "./statement-blocks";
import { CommissionStatement } from "./statement-records";

interface StatementDrawerProps {
  /** Where the statement is read; its lines are below it. */
  path: string;
  title: (statement: CommissionStatement) => string;
  /** Makes it the promoter's own view, in which this name stands for the whole team. */
  organiser?: (statement: CommissionStatement) => string;
  /**
   * Called only once there is a statement to show, so it never has to handle a missing one.
   */
  footer?: (statement: CommissionStatement) => ReactNode;
  onClose: () => void;
  /** The statement no longer exists. It closes the drawer by default. */
  onGone?: () => void;
}

export function StatementDrawer({ path, title, organiser, footer, onClose, onGone = onClose }: StatementDrawerProps) {
  const { t } = useTranslation("promoterCommission");
  // A stale time of zero makes each opening read the statement again, even when it is cached.
  const detail = useQuery({ ...recordQuery({ path, of: CommissionStatement }), staleTime: 0 });
  const statement = unlessRefused(detail);
  useWalkthrough(organiser ? myPayoutStatementWalkthrough : commissionStatementWalkthrough, { enabled: !!statement });

  // Only this code counts as gone. Other failures leave the drawer open and are left to
  // `PayoutRecordState`.
  const isGone = detail.isError && parsePayoutFailure(detail.error).code === "statement_not_found";
  // A ref, since changing it must not cause a render. It limits the toast to one if the effect
  // runs again.
  const isTold = useRef(false);
  // As an effect event it sees the latest `onGone` and `t` without being a dependency, so a parent
  // that passes a new function on each render does not trigger it again.
  const leave = useEffectEvent(() => {
    if (!isTold.current) showToast(t("errors.statementNotFound"), "warning");
    isTold.current = true;
    onGone();
  });
  useEffect(() => {
    if (isGone) leave();
  }, [isGone]);

  return (
    <Drawer
      open
      title={statement ? title(statement) : t(detail.isError ? "statements.title" : "statements.loading")}
      onClose={onClose}
      panelClassName="tw:w-[760px]"
      isBodyTabStop
      className="tw:flex tw:flex-col tw:gap-6"
      footer={statement && footer?.(statement)}
    >
      <PayoutRecordState of={detail} failedTitle={t("statements.loadFailed")}>
        {(shown) => (
          <>
            <StatementSummary statement={shown} organiser={organiser?.(shown)} />
            <StatementLines path={`${path}/lines`} statement={shown} hasEntries={!organiser} />
            <Part title={t("statements.history.title")} data-walkthrough="commission-statement-history">
              <StatementHistoryList history={shown.history} fallbackActor={organiser?.(shown)} />
            </Part>
          </>
        )}
      </PayoutRecordState>
    </Drawer>
  );
}
