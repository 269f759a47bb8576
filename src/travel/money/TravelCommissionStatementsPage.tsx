/*
 * Chooses between the list of statements, the lines of one statement and the matching of one line,
 * going by the ids in the address. Both ids pass through pathId first, and view and the back link
 * work from its results.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useAppSelector } from "@/kernel/store/store";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { travelStatementsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { LineMatch } from "./LineMatch";
import { StatementLines } from "./StatementLines";
import { StatementList } from "./StatementList";
import { pathId } from "./statements";

/** What the travel provider has paid in commission, for the platform's own staff to match with bookings. */
export function TravelCommissionStatementsPage() {
  const { t } = useTranslation("travelStatements");
  const { statement_id, line_id } = useParams();
  const actorId = useAppSelector(({ auth }) => auth.user?.id ?? "");
  const [statementId, lineId] = [pathId(statement_id), pathId(line_id)];
  useWalkthrough(travelStatementsWalkthrough);

  function view() {
    // This has to come before the truth tests below: "" means no id and undefined a malformed one,
    // and both are falsy. Without it, "012" would show the whole list.
    if (statementId === undefined || lineId === undefined)
      return <EmptyState iconName="warning" title={t("invalidPath")} />;
    const shared = { actorId, statementId };
    // The keys remount a view when its id changes, so state from line "12/3" isn't carried into
    // "12/4".
    if (lineId) return <LineMatch key={`${statementId}/${lineId}`} {...shared} lineId={lineId} />;
    return statementId ? <StatementLines key={statementId} {...shared} /> : <StatementList actorId={actorId} />;
  }

  const list = "/travel-commission-statements";
  // Back goes one level up, from line to statement to list. On the list itself statementId is "",
  // which becomes undefined below, so no link is passed.
  const back = lineId
    ? { to: `${list}/${statementId}`, label: t("lines") }
    : statementId && { to: list, label: t("back") };
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("description")} back={back || undefined} width="focused">
      {view()}
    </DashboardSectionShell>
  );
}
